#pragma once

class QWidget;

inline constexpr int HelpContents = 1; // the topic of the table of contents

bool IsHelpInstalled();

// Opens the help at the window's topic; an error message when there is no help in the user's language.
void ShowHelpTopic(QWidget *form, int helpContext);
