import { View } from 'react-native';
import { MeasuredGrid } from './MeasuredGrid';
import { useGridRoom } from './useGridRoom';
import { useWeekViewProps } from './weekViewProps';

/** Renders the grid once its size is known: the size of the cells depends on it. */
export function WeekGrid() {
  const { testID, horizontalHeaderHeight } = useWeekViewProps();
  const { room, measured } = useGridRoom();
  return (
    <View testID={testID} className="flex-1 bg-background-0" {...measured}>
      {room && room.height > horizontalHeaderHeight && <MeasuredGrid {...room} />}
    </View>
  );
}
