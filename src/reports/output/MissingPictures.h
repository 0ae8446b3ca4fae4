#pragma once

class TBuild;
class TLayoutFile;

// Names in an output dialog the pictures that the paper will lack. No box: lists also print unattended.
void BuildMissingPictures(TBuild &page, const TLayoutFile &layout);
