/*
 * Draws a track whose knob stands at the end when on and at the start when off. It keeps no state,
 * so the knob moves only once the caller passes the new `isOn`.
 */
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';

type Props = {
  label: string;
  isOn: boolean;
  isDisabled?: boolean;
  /**
   * Receives the wanted state, the opposite of the current `isOn`.
   */
  onChange: (isOn: boolean) => void;
  testID?: string;
};

/** A switch, for settings that take effect at once, without being saved. */
export const Switch = ({ label, isOn, isDisabled, onChange, testID }: Props) => (
  <Pressable
    role="switch"
    aria-checked={isOn}
    aria-label={label}
    disabled={isDisabled}
    testID={testID}
    hitSlop={10}
    onPress={() => onChange(!isOn)}
    className={mergeClasses(
      'h-6 w-11 shrink-0 flex-row items-center rounded-full p-0.5',
      isOn ? 'justify-end bg-primary-600' : 'justify-start bg-outline-400',
      isDisabled && 'opacity-40',
    )}
  >
    <View className="size-5 rounded-full bg-background-0 shadow-sm" />
  </Pressable>
);
