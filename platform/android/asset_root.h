#pragma once

/// Names the folder whose files stand in for the packaged assets. Before this call there are none.
void setAssetRoot(const char* folder);
