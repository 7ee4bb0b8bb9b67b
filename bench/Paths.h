#pragma once

// Each measures and prints what the filter leaves of its rows.

void MeasureDtmMemory();
void MeasureDtm();

// These need a Gui::Application whose clock is stopped.

void MeasureOnlineControl();
void MeasureOfflineControl();
void MeasureRecording();
void MeasureIdleControls();
