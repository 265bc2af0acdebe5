/*
 * Tells the model only of changes in spawning; a new model counts as not spawning at first.
 */
#include "client/battle/objects/behaviours/BhSpawn.h"

void BhSpawn::OnModelChanged()
{
    _isSpawn = false;
    CheckState();
}

void BhSpawn::CheckState()
{
    if (!_actor.CurrentPresenter() || _actor.IsSpawn() == _isSpawn) return;
    _isSpawn = _actor.IsSpawn();
    _actor.CurrentPresenter()->DrawSpawning(_isSpawn);
}
