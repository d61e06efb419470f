import { useRef } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';

type Props = {
  label: string;
  value: number;
  min?: number;
  max?: number;
  step?: number;
  isDisabled?: boolean;
  onChange: (value: number) => void;
  testID?: string;
};

type Place = { left: number; width: number };
const KEYS: Record<string, number> = { ArrowLeft: 1, ArrowUp: 1, ArrowRight: -1, ArrowDown: -1 };

/** A value between two others, by finger, mouse or arrow keys. It grows from right to left, as reading does. */
export function Slider({ label, value, min = 0, max = 100, step = 1, isDisabled = false, onChange, testID }: Props) {
  const track = useRef<View>(null);
  const place = useRef<Place>({ left: 0, width: 0 });
  const percent = ((Math.min(max, Math.max(min, value)) - min) / (max - min || 1)) * 100;

  const choose = (wanted: number) => {
    const stepped = min + Math.round((wanted - min) / step) * step;
    const next = Math.min(max, Math.max(min, Number(stepped.toFixed(6))));
    if (next !== value) onChange(next);
  };
  const follow = (pageX: number) => {
    const { left, width } = place.current;
    if (width > 0) choose(min + ((left + width - pageX) / width) * (max - min));
  };
  const keyboard = {
    onKeyDown: (event: { key: string; preventDefault: () => void }) => {
      const direction = KEYS[event.key];
      if (!direction || isDisabled) return;
      event.preventDefault();
      choose(value + direction * step);
    },
  };

  return (
    <View
      ref={track}
      testID={testID}
      role="slider"
      tabIndex={isDisabled ? -1 : 0}
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      aria-disabled={isDisabled}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        choose(value + (nativeEvent.actionName === 'increment' ? step : -step))
      }
      onStartShouldSetResponder={() => !isDisabled}
      onMoveShouldSetResponder={() => !isDisabled}
      onResponderTerminationRequest={() => false}
      onResponderGrant={({ nativeEvent: { pageX } }) =>
        track.current?.measureInWindow((left, _top, width) => {
          place.current = { left, width };
          follow(pageX);
        })
      }
      onResponderMove={({ nativeEvent }) => follow(nativeEvent.pageX)}
      className={mergeClasses(
        'h-11 w-full cursor-pointer justify-center rounded-md web:focus-visible:outline-2 web:focus-visible:outline-primary-600',
        isDisabled && 'opacity-40',
      )}
      {...keyboard}
    >
      <View className="h-1.5 w-full rounded-full bg-background-300">
        <View className="h-full rounded-full bg-primary-600" style={{ width: `${percent}%` }} />
      </View>
      <View className="absolute start-0 items-end" style={{ width: `${percent}%` }}>
        <View className="-me-2.5 size-5 rounded-full border-2 border-primary-600 bg-background-0 shadow-sm" />
      </View>
    </View>
  );
}
