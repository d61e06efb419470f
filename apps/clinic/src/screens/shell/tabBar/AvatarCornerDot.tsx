/*
 * Places a pulsing dot at the corner of whatever positioned parent it is rendered in. The tone
 * picks the colour, and a label turns the small circle into a pill that grows with its text. Tone
 * and label form the key of Pulse, so a change such as "error 2" to "error 3" mounts it anew.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Pulse } from '#/components/Pulse';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';

const tones = { error: 'bg-error-600', warning: 'bg-warning-600' };

type Props = {
  /**
   * Limited to the keys of tones, so a colour can't be missing.
   */
  tone: keyof typeof tones;
  /** A word or a number; a plain dot without it. */
  label?: string;
  testID?: string;
  className?: string;
  style?: StyleProp<ViewStyle>;
};

/** A dot on an avatar that asks for attention. */
export const AvatarCornerDot = ({ tone, label, testID, className, style }: Props) => (
  <View testID={testID} className={mergeClasses('-end-1 -top-1 absolute z-10', className)} style={style}>
    <Pulse key={`${tone} ${label}`}>
      <View
        className={mergeClasses(
          'items-center justify-center rounded-full',
          label ? 'h-4 min-w-4 px-1' : 'size-3.5',
          tones[tone],
        )}
      >
        {label && <Text className="font-medium text-2xs text-background-0">{label}</Text>}
      </View>
    </Pulse>
  </View>
);
