import { type ComponentProps, useState } from 'react';
import { View } from 'react-native';
import { AlertStrip } from '../AlertStrip';
import { useFabOffset } from '../floating/useFab';
import { ProgressBar } from '../ProgressBar';

type Props = Pick<ComponentProps<typeof AlertStrip>, 'message' | 'testID'> &
  Pick<ComponentProps<typeof ProgressBar>, 'label' | 'value'>;

/** The progress of something that changes a list. It is shown below the list, so that the rows don't move. */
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
