#pragma once

#include <QByteArray>

// Blowfish with ciphertext stealing: the result is as long as the data. The key has up to 56 bytes.
QByteArray EncipherBytes(const QByteArray &data, const QByteArray &key);
QByteArray DecipherBytes(const QByteArray &data, const QByteArray &key);
