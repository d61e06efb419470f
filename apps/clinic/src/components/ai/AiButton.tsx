/*
 * Draws a button over a gradient and shares its variant, size and loading state through a context,
 * so that the text and icon inside it match without props of their own. The shared `Button` does
 * the pressing, in its plain link look, and the classes from `aiStyles` and the `Background`
 * behind the children give it its appearance. Loading turns the button off and swaps the icon for
 * a spinner.
 */
import { createContext, useContext } from 'react';
import { ActivityIndicator, StyleSheet, type TextProps, View } from 'react-native';
import { Button, type ButtonProps } from '../Button';
import { Icon, type IconComponent } from '../Icon';
import { Text } from '../Text';
import { AiGradientIcon, AiGradientText } from './AiSectionTitle';
import { useGradientColors } from './aiColors';
import {
  type AiSize,
  type AiVariant,
  aiButtonIconStyle,
  aiButtonStyle,
  aiButtonTextStyle,
  BORDER_RADIUS,
  BORDER_WIDTH,
} from './aiStyles';
import { Glow } from './Glow';
import { GradientLayer } from './GradientLayer';

/** The ring's width, at least one physical pixel: browsers draw a thinner one on some sides only. */
const RING = Math.max(BORDER_WIDTH, StyleSheet.hairlineWidth);

type Look = { variant: AiVariant; size: AiSize; isLoading: boolean };
/**
 * The default serves a text or icon drawn outside an `AiButton`, which then looks like one in a
 * solid button of medium size.
 */
const AiButtonContext = createContext<Look>({ variant: 'solid', size: 'md', isLoading: false });

type Props = Omit<ButtonProps, 'variant' | 'size' | 'action' | 'part'> & {
  /** "modern" is another name of "solid". */
  variant?: AiVariant | 'modern';
  size?: AiSize;
};

/**
 * A button that asks for suggestions.
 *
 *     <AiButton isLoading={isPending} onPress={suggest}>
 *       <AiButtonIcon as={Sparkles} />
 *       <AiButtonText>اقتراح خطوات</AiButtonText>
 *     </AiButton>
 */
export function AiButton({
  variant: namedVariant = 'solid',
  size = 'md',
  isLoading = false,
  isDisabled = false,
  className,
  children,
  ...props
}: Props) {
  const variant = namedVariant === 'modern' ? 'solid' : namedVariant;
  // A loading button can't be pressed again. The context gets `isLoading` and not this value, so a
  // button that is merely disabled keeps its icon.
  const isOff = Boolean(isDisabled || isLoading);
  return (
    <AiButtonContext.Provider value={{ variant, size, isLoading }}>
      <Button
        variant="link"
        size={size === 'xl' ? 'lg' : size}
        isDisabled={isOff}
        aria-busy={isLoading}
        className={aiButtonStyle({ variant, size, isDisabled: isOff }, className)}
        {...props}
      >
        {variant !== 'link' && <Background isOutline={variant === 'outline'} isOff={isOff} isLoading={isLoading} />}
        {children}
      </Button>
    </AiButtonContext.Provider>
  );
}

type BackgroundProps = { isOutline: boolean; isOff: boolean; isLoading: boolean };

/**
 * Layers from back to front: the gradient, the glow with the shifted colours, and for an outlined
 * button a plain surface. That surface is inset by `RING`, so gradient and glow show only at the
 * edge. Its corner is smaller by the same width to stay parallel: a ring of 1 leaves a radius of 5
 * inside the 6.
 */
function Background({ isOutline, isOff, isLoading }: BackgroundProps) {
  const { colors, colorsB, surfaceColor } = useGradientColors();
  return (
    <View
      aria-hidden
      pointerEvents="none"
      className="-z-10 absolute inset-0 overflow-hidden"
      style={{ borderRadius: BORDER_RADIUS }}
    >
      <GradientLayer colors={colors} style={isOff && { opacity: 0.4 }} />
      <Glow isLoading={isLoading}>
        <GradientLayer colors={colorsB} />
      </Glow>
      {isOutline && (
        <View
          className="absolute"
          style={{ inset: RING, borderRadius: BORDER_RADIUS - RING, backgroundColor: surfaceColor }}
        />
      )}
    </View>
  );
}

export function AiButtonText({ className, ...props }: TextProps) {
  const { variant, size } = useContext(AiButtonContext);
  // Text on the gradient takes its colour from a class; without a filled background it takes the
  // brand colour of the theme instead.
  if (variant !== 'solid') return <AiGradientText variant={variant} size={size} className={className} {...props} />;
  return <Text className={aiButtonTextStyle({ variant, size }, className)} {...props} />;
}

/** The icon of an `AiButton`, or a spinner while that is loading. */
export function AiButtonIcon({ as, className }: { as: IconComponent; className?: string }) {
  // Both hooks run before the early return below, since hooks must be called in the same order on
  // each render.
  const { variant, size, isLoading } = useContext(AiButtonContext);
  const { brandColor, surfaceColor } = useGradientColors();
  if (isLoading) {
    // The spinner takes a colour and no class, so on a solid button the surface colour stands out
    // from the gradient. `as` and `className` have no effect while loading.
    return <ActivityIndicator aria-hidden size="small" color={variant === 'solid' ? surfaceColor : brandColor} />;
  }
  if (variant !== 'solid') return <AiGradientIcon as={as} variant={variant} size={size} className={className} />;
  return <Icon as={as} className={aiButtonIconStyle({ variant, size }, className)} />;
}
