#pragma once
// Both fill the open, empty event. All people, clubs and places are invented. tests/kit/DemoTest.h describes the
// events.

void FillScoreDemo();
void FillRogaineDemo();
