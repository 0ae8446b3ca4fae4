#pragma once

class QWidget;

bool IsHelpInstalled();

// Opens the help at the window's topic; an error message when there is no help in the user's language.
void ShowHelpTopic(QWidget *form, int helpContext);
