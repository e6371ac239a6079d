#include "guidance/navigator.h"

namespace Navigator
{

void INavigatorModel::SetStartPosition(Vector3 position)
{
    if (position == startPosition) return;
    OnStartPositionChanged();
    startPosition = position;
    if (isStartEndCloseEnough()) OnEndPositionReached();
}

void INavigatorModel::SetEndPosition(Vector3 position)
{
    if (position == endPosition) return;
    OnEndPositionChanged();
    endPosition = position;
    if (isStartEndCloseEnough()) OnEndPositionReached();
}

}
