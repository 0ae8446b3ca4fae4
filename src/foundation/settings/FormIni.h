#pragma once
// Every window and every list keeps an ini file of its own in the settings folder's "Cfg".
//
//     TIniFile ini(GetFormIniName(HelpContext));
//     ReadFormPosition(this, GetFormIniName(HelpContext));

#include <QRect>
#include <QString>

class QWidget;

QString GetFormIniName(int aFormNr);                                           // by help context: "Form000009010.ini"
QString GetReportIniName(const QString &aReportId);                            // the id with nine digits
QString GetMLTranslatorIniName();                                              // the user's own translations
QString InsertIniNameSuffix(const QString &aFileName, const QString &aSuffix); // before ".ini" at the end

// In the section of the window's object name. A window that would come back out of sight is moved into view.
void ReadFormPosition(QWidget *aForm, const QString &aIniFileName);
void WriteFormPosition(const QWidget *aForm, const QString &aIniFileName);
// On a screen of which the desktop's panels leave "usable".
QRect BroughtIntoView(const QRect &form, const QRect &view, const QRect &usable, int border);
