#pragma once

#include "client/battle/view/BasePresenter.h"

// Scout cars. They hide, scan what lies around them, and are found by enemies who scan.
class ScoutCarPresenter : public BasePresenter {
public:
    ScoutCarPresenter() { DrawPlain(); }

    // The area that it scans, and what shows that it has been found. Hidden until then.
    Ref<Object> _scanCircle, _beScanedEffect;

    // It begins to hide; it is hidden; it no longer is.
    void PlayCovert();
    void EnterCovert() { DrawCovert(true); }
    void LeaveCovert() { DrawCovert(false); }
    void PlayScan();
    void EndScanning();
    void PlayBeScaned();

    void Reset() override;

private:
    Timer _found;
};
