import { useState } from 'react';
import { CircularPickerV2, type DialProps } from './CircularPickerV2';
import { airyDialMeasures } from './dial';

type Props = Omit<
  DialProps,
  'size' | 'measures' | 'isInnerValue' | 'onChange' | 'label' | 'interval' | 'formatLabel'
> & {
  label?: string;
  onChange: (position: number) => void;
  interval?: number;
  formatLabel?: (position: number) => string;
  /** The space for the dial. */
  containerWidth: number;
  containerHeight: number;
};

/** A `CircularPickerV2` with ticks that reports only the position, and remembers by itself on which ring that is. */
export function CircularPicker({
  label = 'الساعة',
  onChange,
  interval = 1,
  formatLabel = String,
  showTicks = true,
  containerWidth,
  containerHeight,
  ...dial
}: Props) {
  const [isInner, setIsInner] = useState(false);
  return (
    <CircularPickerV2
      {...dial}
      {...{ label, interval, formatLabel, showTicks }}
      size={containerWidth}
      measures={airyDialMeasures(containerWidth, containerHeight)}
      isInnerValue={isInner}
      onChange={(position, isOnInner) => {
        setIsInner(isOnInner);
        onChange(position);
      }}
    />
  );
}
