/*
 * Draws a dashed, rounded button that calls `onPress` when pressed. The label is both its visible
 * text and its accessible name, and `hitSlop` extends the touch area beyond the outline.
 */
import { Pressable } from 'react-native';
import { Text } from '#/components/Text';

type Props = { label: string; onPress: () => void; testID?: string };

/** Stands behind a row of chips, and adds one. */
export const AddPill = ({ label, onPress, testID }: Props) => (
  <Pressable
    role="button"
    aria-label={label}
    testID={testID}
    onPress={onPress}
    hitSlop={4}
    className="min-h-9 justify-center rounded-full border border-outline-400 border-dashed px-3 active:bg-background-200 web:hover:bg-background-100"
  >
    <Text className="font-medium text-sm text-typography-700">{label}</Text>
  </Pressable>
);
