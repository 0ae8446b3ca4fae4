/*
 * Enciphers and deciphers bytes with Blowfish in a chain, where each block is combined with the
 * enciphered one before it. DecipherBytes undoes the steps of EncipherBytes, so a change to one
 * needs its counterpart in the other. When the data do not fill whole blocks, the last two pieces
 * are rearranged to keep the length. Both functions get their prepared key from CipherOf, which
 * keeps the latest one for each thread.
 */
#include "foundation/text/Cipher.h"

#include <memory>
#include <nettle/blowfish.h>

namespace {
constexpr int BlockSize = BLOWFISH_BLOCK_SIZE;

class TBlowfish
{
public:
  explicit TBlowfish(QByteArray key)
  {
    // An empty key would never grow in the loop below.
    Q_ASSERT(!key.isEmpty());
    // Blowfish goes through its key in a circle, so whole copies of a short key set up the same
    // cipher. Three bytes grow to 6 and then to 12.
    while (key.size() < BLOWFISH_MIN_KEY_SIZE)
      key += key;
    blowfish_set_key(&FContext, std::min<size_t>(key.size(), BLOWFISH_MAX_KEY_SIZE), Bytes(key));
  }

  QByteArray Encrypt(const QByteArray &block) const { return Run(blowfish_encrypt, block); }
  QByteArray Decrypt(const QByteArray &block) const { return Run(blowfish_decrypt, block); }

private:
  static const uint8_t *Bytes(const QByteArray &bytes) { return reinterpret_cast<const uint8_t *>(bytes.constData()); }
  template <class TFunction> QByteArray Run(TFunction function, const QByteArray &block) const
  {
    // The functions read a full block, so the argument must be BlockSize bytes long.
    QByteArray result(BlockSize, 0);
    function(&FContext, BlockSize, reinterpret_cast<uint8_t *>(result.data()), Bytes(block));
    return result;
  }

  blowfish_ctx FContext;
};

// Preparing a key takes much longer than enciphering a punch, and thousands in a row have the same one.
const TBlowfish &CipherOf(const QByteArray &key)
{
  // One per thread, so threads cannot replace each other's cipher. The returned reference holds
  // until the same thread asks for a different key.
  thread_local QByteArray last;
  thread_local std::unique_ptr<TBlowfish> cipher;
  if (!cipher || key != last) {
    cipher = std::make_unique<TBlowfish>(key);
    last = key;
  }
  return *cipher;
}

// What the first block is combined with, having none before it. Both directions must use the same
// value.
QByteArray Start()
{
  return QByteArray(BlockSize, '\xFF');
}

// As long as the shorter one.
QByteArray Xor(QByteArray a, const QByteArray &b)
{
  a.truncate(b.size());
  for (qsizetype i = 0; i < a.size(); ++i)
    a[i] = a[i] ^ b[i];
  return a;
}
} // namespace

QByteArray EncipherBytes(const QByteArray &data, const QByteArray &key)
{
  const TBlowfish &cipher = CipherOf(key);
  QByteArray result, last = Start();
  qsizetype done = 0;
  // The enciphered block is kept in "last" for the next round and appended as well.
  for (; done + BlockSize <= data.size(); done += BlockSize)
    result += last = cipher.Encrypt(Xor(data.mid(done, BlockSize), last));
  const QByteArray rest = data.mid(done);
  if (rest.isEmpty())
    return result;
  // Less than one block has no predecessor to take bytes from. It is combined with the enciphered
  // start block instead, and the same step undoes that.
  if (result.isEmpty())
    return Xor(rest, cipher.Encrypt(last));
  // The last whole block gives up its end: the rest, filled with zeros, is enciphered in its place.
  result.chop(BlockSize);
  // With 11 bytes the rest is 3: the result is a new block of 8 and the first 3 bytes of the one
  // it replaced.
  return result + cipher.Encrypt(Xor(last, rest.leftJustified(BlockSize, 0))) + last.left(rest.size());
}

QByteArray DecipherBytes(const QByteArray &data, const QByteArray &key)
{
  const TBlowfish &cipher = CipherOf(key);
  const qsizetype restSize = data.size() % BlockSize;
  QByteArray blocks = data.chopped(restSize), rest = data.right(restSize);
  if (blocks.isEmpty())
    return Xor(rest, cipher.Encrypt(Start()));
  if (restSize > 0) {
    // Deciphering gives the replaced block combined with the zero-filled rest. Behind restSize the
    // zeros changed nothing, so those bytes complete the replaced block; the first ones, combined
    // with its known start, give back the rest.
    const QByteArray mixed = cipher.Decrypt(blocks.right(BlockSize));
    blocks.chop(BlockSize);
    blocks += rest + mixed.mid(restSize);
    rest = Xor(rest, mixed);
  }
  QByteArray result, last = Start();
  for (qsizetype done = 0; done < blocks.size(); done += BlockSize) {
    const QByteArray block = blocks.mid(done, BlockSize);
    result += Xor(cipher.Decrypt(block), last);
    last = block;
  }
  return result + rest;
}
