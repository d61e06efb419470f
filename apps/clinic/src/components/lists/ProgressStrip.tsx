import { type ComponentProps, useState } from 'react';
import { View } from 'react-native';
import { AlertStrip } from '../AlertStrip';
import { useFabOffset } from '../floating/useFab';
import { ProgressBar } from '../ProgressBar';

type Props = Pick<ComponentProps<typeof AlertStrip>, 'message' | 'testID'> &
  Pick<ComponentProps<typeof ProgressBar>, 'label' | 'value'>;

/** What goes on for a while with the rows of a list. Stands below it, so that they stay where they are. */
export function ProgressStrip({ value, label, ...notice }: Props) {
  const [height, setHeight] = useState(0);
  useFabOffset(height);
  return (
    <View onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
      <ProgressBar value={value} label={label} className="h-1 rounded-none" />
      <AlertStrip level="info" {...notice} />
    </View>
  );
}
