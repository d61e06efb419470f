/*
 * Turns a variant and size into the classes of a button, its text and its icon. The three
 * functions look up the same sizes, so the parts stay in proportion, and each merges the caller's
 * `className` last.
 */
import { mergeClasses } from '#/utils/mergeClasses';

export type AiVariant = 'solid' | 'outline' | 'link';
export type AiSize = 'xs' | 'sm' | 'md' | 'lg' | 'xl';
type Choices = { variant: AiVariant; size: AiSize; isDisabled?: boolean };

/** The ring of an outlined button. */
export const BORDER_WIDTH = 0.5;
/**
 * Keep it equal to the `rounded-[6px]` in `aiButtonStyle`: the background behind the button is
 * rounded with this number.
 */
export const BORDER_RADIUS = 6;

/**
 * Class names are written out whole because Tailwind finds them by searching the source text; one
 * put together from a number would get no style.
 */
const heights = { xs: 'h-[32px]', sm: 'h-[36px]', md: 'h-[40px]', lg: 'h-[44px]', xl: 'h-[48px]' };
const insets = { xs: 'px-[14px]', sm: 'px-[16px]', md: 'px-[20px]', lg: 'px-[24px]', xl: 'px-[28px]' };
const texts = { xs: 'text-xs', sm: 'text-sm', md: 'text-base', lg: 'text-lg', xl: 'text-xl' };
const icons = { xs: 'size-[14px]', sm: 'size-[16px]', md: 'size-[18px]', lg: 'size-[18px]', xl: 'size-[20px]' };

/**
 * A link has neither inset nor clipping, while the others clip the gradient to their corners. A
 * solid `sm` button is 36px high with 16px at each side.
 */
export const aiButtonStyle = ({ variant, size, isDisabled }: Choices, className?: string) =>
  mergeClasses(
    'flex-row items-center justify-center gap-[8px] rounded-[6px]',
    'web:focus-visible:outline-none web:focus-visible:ring-2 web:focus-visible:ring-primary-600',
    heights[size],
    variant === 'link' ? 'bg-transparent px-0' : `overflow-hidden ${insets[size]}`,
    isDisabled && 'opacity-40',
    className,
  );

/**
 * An outlined button gets no colour here, since `AiGradientText` sets it as a style.
 */
export const aiButtonTextStyle = ({ variant, size }: Choices, className?: string) =>
  mergeClasses(
    'select-none font-semibold',
    texts[size],
    variant === 'solid' && 'text-typography-0',
    variant === 'link' && 'active:underline web:hover:underline',
    className,
  );

export const aiButtonIconStyle = ({ variant, size }: Choices, className?: string) =>
  mergeClasses(icons[size], variant === 'solid' && 'text-typography-0', className);
