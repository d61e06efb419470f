import {
  Children,
  createContext,
  isValidElement,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useState,
} from 'react';
import { ActivityIndicator, Pressable, type PressableProps, type TextProps, type View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { sayInRow, useRowName } from './rowName';
import { Text } from './Text';

export type ButtonVariant = 'solid' | 'outline' | 'link';
/** What a press means: "negative" deletes or ends something, "positive" completes it. */
export type ButtonAction = 'primary' | 'secondary' | 'positive' | 'negative' | 'warning';
export type ButtonSize = 'xs' | 'sm' | 'md' | 'lg';

const solids = {
  primary: 'bg-primary-600 active:bg-primary-700 web:hover:bg-primary-700',
  secondary: 'bg-secondary-600 active:bg-secondary-700 web:hover:bg-secondary-700',
  positive: 'bg-success-600 active:bg-success-700 web:hover:bg-success-700',
  negative: 'bg-error-600 active:bg-error-700 web:hover:bg-error-700',
  warning: 'bg-warning-600 active:bg-warning-700 web:hover:bg-warning-700',
};
const outlined = 'border border-outline-300 active:bg-background-200 web:hover:bg-background-100';

type Ink = { text: string; spinner: string };
const onSolid = { text: 'text-background-0', spinner: 'accent-background-0' };
const positive = { text: 'text-success-700', spinner: 'accent-success-700' };
const negative = { text: 'text-error-600', spinner: 'accent-error-600' };
const warning = { text: 'text-warning-700', spinner: 'accent-warning-700' };

const inks: Record<ButtonVariant, Record<ButtonAction, Ink>> = {
  solid: { primary: onSolid, secondary: onSolid, positive: onSolid, negative: onSolid, warning: onSolid },
  outline: {
    primary: { text: 'text-typography-800', spinner: 'accent-typography-800' },
    secondary: { text: 'text-typography-700', spinner: 'accent-typography-700' },
    positive,
    negative,
    warning,
  },
  link: {
    primary: { text: 'text-primary-700', spinner: 'accent-primary-700' },
    secondary: { text: 'text-typography-600', spinner: 'accent-typography-600' },
    positive,
    negative,
    warning,
  },
};

/** The heights are minimums: words may wrap to a second line. */
const sizes = {
  xs: { box: 'min-h-8 gap-1.5 px-2.5 py-1', text: 'text-xs', icon: 'size-4', hitSlop: 6 },
  sm: { box: 'min-h-9 gap-1.5 px-3 py-1', text: 'text-sm', icon: 'size-4', hitSlop: 4 },
  md: { box: 'min-h-11 gap-2 px-4 py-1.5', text: 'text-sm', icon: 'size-5', hitSlop: 0 },
  lg: { box: 'min-h-12 gap-2 px-5 py-1.5', text: 'text-base', icon: 'size-5', hitSlop: 0 },
};

/** The corners of buttons that are joined in a row. */
const parts = { first: 'rounded-e-none', middle: 'rounded-none', last: 'rounded-s-none' };

type Look = { variant: ButtonVariant; action: ButtonAction; size: ButtonSize };
const ButtonContext = createContext<Look & { isLoading: boolean }>({
  variant: 'solid',
  action: 'primary',
  size: 'md',
  isLoading: false,
});

export type ButtonProps = Omit<PressableProps, 'children' | 'disabled' | 'ref'> &
  Partial<Look> & {
    ref?: Ref<View>;
    /** Its place among buttons that are joined in a row. */
    part?: keyof typeof parts;
    isDisabled?: boolean | null;
    /** Work is under way: a spinner takes the icon's place and presses are ignored. */
    isLoading?: boolean;
    children?: ReactNode;
  };

/** Undefined where a component draws some of the words: those are only known once they are drawn. */
const wordsOf = (children: ReactNode): string | undefined => {
  const words = Children.toArray(children).map((child) => {
    if (!isValidElement<{ children?: ReactNode }>(child)) return String(child);
    if (child.type === ButtonIcon || child.type === Icon) return '';
    return 'children' in child.props ? wordsOf(child.props.children) : undefined;
  });
  return words.includes(undefined) ? undefined : words.join('');
};

/** The accessible label. In a list, where each row has the same buttons, it includes the row's name. */
const useSpokenInRow = (label: string | undefined, children: ReactNode) => {
  const name = useRowName();
  const words = name && (label ?? wordsOf(children));
  return words ? sayInRow(words, name) : label;
};

/**
 * A button with words; one with only an icon is an `IconButton`.
 *
 *     <Button variant="outline" action="negative" onPress={remove}>
 *       <ButtonIcon as={Trash} />
 *       <ButtonText>حذف</ButtonText>
 *     </Button>
 */
export function Button({
  variant = 'solid',
  action = 'primary',
  size = 'md',
  part,
  isDisabled = false,
  isLoading = false,
  onPress,
  className,
  children,
  ...props
}: ButtonProps) {
  const { box, hitSlop } = sizes[size];
  // Not disabled while it has the focus: a browser would take the focus away, and keyboard users would begin at the top
  // of the page again.
  const [hasFocus, setHasFocus] = useState(false);
  // Set on the element itself, since react-native-web would disable the button together with `aria-disabled`.
  const [element, setElement] = useState<Element>();
  useEffect(() => element?.setAttribute?.('aria-disabled', String(Boolean(isDisabled))), [element, isDisabled]);
  const hasIcon = Children.toArray(children).some((child) => isValidElement(child) && child.type === ButtonIcon);
  return (
    <ButtonContext.Provider value={{ variant, action, size, isLoading }}>
      <Pressable
        role="button"
        aria-busy={isLoading}
        disabled={isDisabled && !hasFocus}
        hitSlop={hitSlop}
        className={mergeClasses(
          'flex-row items-center justify-center rounded-md',
          box,
          variant === 'solid' && solids[action],
          variant === 'outline' && outlined,
          isDisabled && 'opacity-40',
          className,
          part && parts[part],
          part && part !== 'first' && (variant === 'solid' ? 'border-primary-400 border-s' : 'border-s-0'),
        )}
        {...props}
        aria-label={useSpokenInRow(props['aria-label'], children)}
        onPress={isDisabled || isLoading ? undefined : onPress}
        onFocus={(event) => {
          setElement(event.currentTarget as unknown as Element);
          setHasFocus(true);
          props.onFocus?.(event);
        }}
        onBlur={(event) => {
          setHasFocus(false);
          props.onBlur?.(event);
        }}
      >
        {isLoading && !hasIcon && <ButtonSpinner />}
        {children}
      </Pressable>
    </ButtonContext.Provider>
  );
}

export function ButtonText({ className, ...props }: TextProps) {
  const { variant, action, size } = useContext(ButtonContext);
  return (
    <Text
      className={mergeClasses(
        'shrink text-center font-medium',
        sizes[size].text,
        inks[variant][action].text,
        variant === 'link' && 'web:hover:underline',
        className,
      )}
      {...props}
    />
  );
}

export function ButtonIcon({ as, className, color }: { as: IconComponent; className?: string; color?: string }) {
  const { variant, action, size, isLoading } = useContext(ButtonContext);
  if (isLoading) return <ButtonSpinner />;
  const classes = mergeClasses(sizes[size].icon, inks[variant][action].text, className);
  return <Icon as={as} className={classes} color={color} />;
}

function ButtonSpinner() {
  const { variant, action } = useContext(ButtonContext);
  return <ActivityIndicator aria-hidden size="small" colorClassName={inks[variant][action].spinner} />;
}
