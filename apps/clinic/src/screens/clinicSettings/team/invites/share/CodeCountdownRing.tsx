/*
 * Draws a fixed square in three layers: the ring behind, the code in the centre and the button for
 * a new code near the bottom. It keeps no time itself; the caller passes both the remaining share
 * and whether the code has expired, and has to render it again for the ring to move.
 */
import { View } from 'react-native';
import { Circle, Svg } from 'react-native-svg';
import { useCSSVariable } from 'uniwind';
import { MovingArc } from '#/components/charts/MovingArc';
import { ringShape } from '#/components/charts/ringShape';
import { Text } from '#/components/Text';
import { mergeClasses } from '#/utils/mergeClasses';
import { NewCodeButton } from './NewCodeButton';

/**
 * The drawing and the box around it both use this size, which keeps the code centred in the ring.
 */
const SIZE = 248;
const THICKNESS = 10;
/**
 * Distance from the bottom edge of the square. The button is positioned absolutely, so it doesn't
 * push the code out of the centre.
 */
const BUTTON_BOTTOM = 44;

type Props = {
  formattedCode: string;
  /** From 0 to 1. */
  fractionLeft: number;
  /**
   * Takes precedence over `fractionLeft`: once it is true, no arc is drawn, whatever the fraction,
   * and the code is struck through.
   */
  isExpired: boolean;
  isRegenerating: boolean;
  onRegenerate: () => void;
};

/** The invitation's code, to be read out, in a ring that shrinks until the code expires. */
export function CodeCountdownRing({ formattedCode, fractionLeft, isExpired, isRegenerating, onRegenerate }: Props) {
  // Colours are read from the theme's variables and passed as strings, because the SVG shapes take
  // a colour value rather than a class name.
  const track = String(useCSSVariable('--color-background-200'));
  const fill = String(useCSSVariable('--color-primary-500'));
  return (
    <View className="items-center justify-center self-center" style={{ width: SIZE, height: SIZE }}>
      <View aria-hidden className="absolute inset-0">
        <Svg width={SIZE} height={SIZE}>
          <Circle {...ringShape(SIZE, THICKNESS).circle} stroke={track} />
          {!isExpired && <MovingArc size={SIZE} thickness={THICKNESS} color={fill} share={fractionLeft} />}
        </Svg>
      </View>
      <Text
        testID="invite-code"
        selectable
        // The ring has a fixed size and doesn't grow with the phone's font size.
        maxFontSizeMultiplier={1.1}
        className={mergeClasses(
          'text-center font-num-bold text-3xl tracking-widest',
          isExpired && 'text-typography-400 line-through',
        )}
      >
        {formattedCode}
      </Text>
      <View className="absolute" style={{ bottom: BUTTON_BOTTOM }}>
        <NewCodeButton isExpired={isExpired} isRegenerating={isRegenerating} onRegenerate={onRegenerate} />
      </View>
    </View>
  );
}
