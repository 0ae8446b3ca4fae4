#pragma once
// One HTTP request, without cookies. A compressed answer arrives unpacked.

#include "platform/net/Transfer.h"

#include <QHash>
#include <QList>

struct THttpFormPart {
  QString Name;
  QByteArray Content;
  QString FileName; // makes it a file
};

struct THttpRequest {
  QString Address, UserAgent;
  QList<std::pair<QString, QString>> Headers;
  bool IsPost = false;
  QByteArray Body;              // of a POST
  QList<THttpFormPart> Form;    // in place of the body
  bool FollowRedirects = false; // the headers go along, to whatever server
  int TimeoutMs = 0;            // without a byte in either direction
  int ConnectTimeoutMs = 0;     // when longer
};

struct THttpAnswer {
  int Status = 0; // 0: the request failed, or was cancelled
  QByteArray Body;
  QHash<QString, QString> Headers; // by their names in lower case
  QString ErrorText;
  bool IsOpenEnded = false; // only the end of the connection tells that it is whole
};

// Throws std::invalid_argument for a header of several lines, std::system_error when there is no thread for it.
// For many requests to one server the caller keeps a connection.
THttpAnswer SendHttp(const THttpRequest &request, const TTransferWatch &watch, TTransfer *connection = nullptr);
