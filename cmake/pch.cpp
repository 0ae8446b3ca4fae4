// holds the precompiled header that all libraries share
