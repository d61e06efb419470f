/*
 * Lays out a placeholder from optional pieces: icon, texts, progress, up to two actions and a
 * closing note. The direction and the compactness together choose one row of sizes, which sets the
 * icon, the text classes, the button size and, in a horizontal layout, the indent of the buttons.
 * Icons can be functions, so that they are drawn at the size chosen here. Both actions go through
 * one helper, which builds the button from the kit's parts or from a replacement set.
 */
import type { ComponentType, ReactNode, Ref } from 'react';
import { ActivityIndicator, type TextProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Button, type ButtonAction, ButtonIcon, type ButtonProps, ButtonText, type ButtonVariant } from './Button';
import { Icon, type IconComponent } from './Icon';
import { ProgressBar } from './ProgressBar';
import { Text } from './Text';
import { useIsLow } from './viewport';

/**
 * The three parts are replaced as a set, so a replacement has to supply its own text and icon
 * components too.
 */
type ButtonParts = {
  Button: ComponentType<ButtonProps>;
  ButtonText: ComponentType<TextProps>;
  ButtonIcon: ComponentType<{ as: IconComponent }>;
};
const kitButton: ButtonParts = { Button, ButtonText, ButtonIcon };

export type NonIdealStateAction = {
  label: string;
  icon?: IconComponent;
  onPress?: ButtonProps['onPress'];
  /**
   * If the secondary action leaves this out it becomes a `link`; the main action leaves the choice
   * to its button.
   */
  variant?: ButtonVariant;
  action?: ButtonAction;
  isDisabled?: boolean;
  /**
   * Reaches the button with the other props, and also takes the icon out of its wrapper while it
   * is true.
   */
  isLoading?: boolean;
  testID?: string;
  ref?: Ref<View>;
  /** Replaces the kit's button and its parts. */
  as?: ButtonParts;
};

/**
 * Leaving `label` undefined omits its line; a null label still draws an empty one.
 */
export type NonIdealStateProgress = { value: number | null; tone?: string; label?: ReactNode };
type StateIconProps = { size: number; className?: string };

type Props = {
  variant?: 'default' | 'compact';
  direction?: 'vertical' | 'horizontal';
  title?: ReactNode;
  titleTextComponent?: ComponentType<TextProps>;
  subtitle?: ReactNode;
  /**
   * A function is called with the size for the current layout. A ready-made node is drawn as it
   * is, so it doesn't shrink in a low window.
   */
  icon?: ReactNode | ((props: StateIconProps) => ReactNode);
  action?: NonIdealStateAction;
  /**
   * Applies to the main action's icon only, for example to mirror an arrow in right-to-left text.
   */
  actionIconWrapperClassName?: string;
  secondaryAction?: NonIdealStateAction;
  /**
   * Only null and undefined leave the note out; an empty string still draws a text element.
   */
  secondaryNote?: ReactNode;
  /** The state is the whole page: its title is the page's main heading. */
  isPage?: boolean;
  progress?: NonIdealStateProgress;
  className?: string;
  testID?: string;
};

/**
 * `horizontal` and `vertical` must match the values of `direction`, which is used as the key.
 * `icon` is in layout units and is also used in calculating the buttons' margins.
 */
const looks = {
  compact: { icon: 50, title: 'text-lg', subtitle: 'text-sm', button: 'sm', note: 'text-xs' },
  horizontal: { icon: 100, title: 'text-2xl', subtitle: 'text-base', button: 'md', note: 'text-sm' },
  vertical: { icon: 150, title: 'text-2xl', subtitle: 'text-base', button: 'md', note: 'text-sm' },
} as const;

/**
 * The share of the disc's width that its icon takes: a disc of 150 holds an icon of 63, one of 50
 * an icon of 21.
 */
const ICON_IN_DISC = 0.42;

/**
 * The passed classes go on the outer view, so that padding such as `py-2` adds room around the
 * circle without changing its width or height.
 */
const Disc = ({ size, className, children }: StateIconProps & { children: ReactNode }) => (
  <View className={className}>
    <View className="items-center justify-center rounded-full bg-background-100" style={{ width: size, height: size }}>
      {children}
    </View>
  </View>
);

/** An icon for a state: `icon={stateIcon(Users)}`. */
export const stateIcon =
  (as: IconComponent) =>
  ({ size, className }: StateIconProps) => (
    <Disc size={size} className={className}>
      <Icon
        as={as}
        width={size * ICON_IN_DISC}
        height={size * ICON_IN_DISC}
        strokeWidth={1.25}
        className="text-secondary-700"
      />
    </Disc>
  );

/** For a state in which something is still on its way. */
export const waitingIcon = ({ size, className }: StateIconProps) => (
  <Disc size={size} className={className}>
    <ActivityIndicator
      aria-label="جارٍ التحميل"
      size={size < 100 ? 'small' : 'large'}
      colorClassName="accent-primary-600"
    />
  </Disc>
);

/**
 * Takes the place of a screen's usual content, such as an empty list: it says why, and what to do.
 *
 *     <NonIdealState icon={stateIcon(Users)} title="لا مرضى بعد" action={{ label: 'إضافة مريض', onPress: add }} />
 */
export function NonIdealState({
  variant = 'default',
  direction = 'vertical',
  title,
  titleTextComponent: Title = Text,
  subtitle,
  icon,
  action,
  actionIconWrapperClassName,
  secondaryAction,
  secondaryNote,
  progress,
  isPage,
  className,
  testID,
}: Props) {
  const isVertical = direction === 'vertical';
  // In a low window, the large layout would overlap what is above it.
  const isCompact = useIsLow() || variant === 'compact';
  // Being compact changes the sizes, not the arrangement: a compact horizontal state still puts
  // its icon beside the text, at 50 instead of 100.
  const look = looks[isCompact ? 'compact' : direction];
  const centred = isVertical && 'text-center';

  // In a horizontal layout the buttons are indented by the icon size of the look, whatever is
  // passed as `icon`: 92 for the main action and 100 for the secondary one, or 42 and 50 when
  // compact.
  return (
    <View
      testID={testID}
      className={mergeClasses(
        'max-w-full select-none flex-col justify-center gap-2 self-center',
        isVertical ? 'items-center' : 'items-start',
        className,
      )}
    >
      <View className={mergeClasses('max-w-full items-center gap-3', isVertical ? 'flex-col' : 'flex-row')}>
        {typeof icon === 'function' ? icon({ size: look.icon, className: 'text-secondary-700 py-2' }) : icon}
        <View className={mergeClasses('max-w-[90ch] shrink gap-1', isVertical && 'items-center')}>
          {title ? (
            <Title
              role="heading"
              aria-level={isPage ? 1 : 2}
              testID="NonIdealState-Heading"
              className={mergeClasses('font-semibold', look.title, centred)}
            >
              {title}
            </Title>
          ) : null}
          {subtitle ? (
            <Text
              testID="NonIdealState-Subheading"
              className={mergeClasses('text-typography-500', look.subtitle, centred)}
            >
              {subtitle}
            </Text>
          ) : null}
        </View>
      </View>
      {progress && (
        <View
          testID="NonIdealState-Progress"
          className={mergeClasses('w-[240px] gap-1 py-2', isVertical ? 'items-center' : 'items-start')}
        >
          <ProgressBar value={progress.value} tone={progress.tone} />
          {progress.label === undefined ? null : (
            <Text className={mergeClasses('text-typography-500', look.note)}>{progress.label}</Text>
          )}
        </View>
      )}
      {isVertical && <View className="mb-4" />}
      {action && (
        <View style={isVertical ? undefined : { marginStart: look.icon - 8 }}>
          <ActionButton {...action} size={look.button} iconWrapper={actionIconWrapperClassName} isWide={isVertical} />
        </View>
      )}
      {secondaryAction && (
        <View style={isVertical ? undefined : { marginStart: look.icon }}>
          <ActionButton
            variant="link"
            action="secondary"
            {...secondaryAction}
            size={look.button}
            isWide={isVertical}
            className={action && (isVertical ? 'mt-1' : 'ms-1')}
          />
        </View>
      )}
      {secondaryNote === undefined || secondaryNote === null ? null : (
        <Text className={mergeClasses('text-typography-500', look.note, centred)}>{secondaryNote}</Text>
      )}
    </View>
  );
}

type ActionButtonProps = NonIdealStateAction & {
  size: 'sm' | 'md';
  /**
   * When false, the button gets `self-start`, which keeps it from stretching across its container.
   */
  isWide: boolean;
  iconWrapper?: string;
  className?: string;
};

/**
 * Takes out what concerns the layout and the parts, and hands the rest, such as `onPress`, `size`
 * and `isLoading`, to the button. An `as` without one of its three parts would fail on rendering,
 * since the defaults replace only the whole set.
 */
function ActionButton({
  label,
  icon,
  as: { Button: Box, ButtonText: Words, ButtonIcon: Glyph } = kitButton,
  isWide,
  iconWrapper,
  className,
  ...button
}: ActionButtonProps) {
  return (
    <Box className={mergeClasses(!isWide && 'self-start', className)} {...button}>
      {/* While loading, the icon must be the button's direct child: `Button` replaces only those by its spinner. */}
      {icon &&
        (iconWrapper && !button.isLoading ? (
          <View className={iconWrapper}>
            <Glyph as={icon} />
          </View>
        ) : (
          <Glyph as={icon} />
        ))}
      <Words>{label}</Words>
    </Box>
  );
}
