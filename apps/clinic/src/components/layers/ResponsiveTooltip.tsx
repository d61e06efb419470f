import Info from 'lucide-react-native/icons/info';
import { createContext, type ReactNode, useContext } from 'react';
import { type GestureResponderEvent, Pressable, type TextProps, View, type ViewProps } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Button, ButtonIcon, type ButtonSize } from '../Button';
import type { IconComponent } from '../Icon';
import { useRowName } from '../rowName';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import type { Placement } from './popups.types';
import { ResponsiveLayer, type ResponsiveLayerProps } from './ResponsiveLayer';
import { Tooltip } from './Tooltip';
import type { BubbleTriggerProps } from './useBubble';

type TooltipState = { mode: 'tooltip' | 'other'; isDisabled: boolean };
const TooltipContext = createContext<TooltipState>({ mode: 'tooltip', isDisabled: false });
export const ResponsiveTooltipProvider = TooltipContext.Provider;

const circles: Readonly<Record<ButtonSize, string>> = { xs: 'size-5', sm: 'size-6', md: 'size-8', lg: 'size-9' };

/** Keeps a press from reaching a row around the tooltip that can be pressed itself. */
const apart = (open: () => void) => (event: GestureResponderEvent) => {
  event.preventDefault();
  event.stopPropagation();
  open();
};

type Props = Pick<ResponsiveLayerProps, 'isAnchored' | 'isBottomAnchorAllowed' | 'testID'> & {
  /** Draws what is explained. */
  trigger: (props: Partial<BubbleTriggerProps>, state: TooltipState) => ReactNode;
  title: string;
  children: ReactNode | ((state: { mode: TooltipState['mode'] }) => ReactNode);
  /** "other" is a layer that is opened by a small button beside the trigger. */
  mode?: 'auto' | TooltipState['mode'];
  isDisabled?: boolean;
  /** The trigger itself is pressed, without a button beside it, and can have the focus. */
  isPressedItself?: boolean;
  iconComponent?: IconComponent;
  /** The icon is drawn in a circle of its own. */
  isIconRound?: boolean;
  iconClassName?: string;
  size?: ButtonSize;
  placement?: Placement;
  className?: string;
  /** For explanations that are no text, and need another background than the dark one. */
  bubbleClassName?: string;
};

/** Explains a figure, a heading or a badge: in a bubble with a mouse, in a layer on touch screens. */
export function ResponsiveTooltip({
  trigger,
  title,
  children,
  mode: wanted = 'auto',
  isDisabled = false,
  isPressedItself = false,
  iconComponent = Info,
  isIconRound = iconComponent === Info,
  iconClassName,
  size = 'xs',
  placement = 'top',
  className,
  bubbleClassName,
  ...layer
}: Props) {
  const isTouch = useIsTouch();
  const rowName = useRowName();
  const mode = wanted === 'auto' ? (isTouch ? 'other' : 'tooltip') : wanted;
  const state = { mode, isDisabled };
  const content = (
    <TooltipContext.Provider value={state}>
      {typeof children === 'function' ? children({ mode }) : children}
    </TooltipContext.Provider>
  );

  const withInfoButton = (open: () => void, props: Partial<BubbleTriggerProps> = {}) => (
    <TooltipContext.Provider value={state}>
      <View className={mergeClasses('flex-row items-center gap-1', isDisabled && 'cursor-none', className)}>
        <View className="shrink">{trigger({}, state)}</View>
        {!isDisabled && (
          <Button
            ref={props.ref}
            size={size}
            variant="outline"
            action="secondary"
            aria-label={title}
            className={mergeClasses(
              'min-h-0 shrink-0 grow-0 rounded-full p-0',
              circles[size],
              isIconRound && 'border-0',
            )}
            onPress={apart(open)}
          >
            <ButtonIcon as={iconComponent} className={mergeClasses('text-secondary-800', iconClassName)} />
          </Button>
        )}
      </View>
    </TooltipContext.Provider>
  );

  // Remounts when the mode changes: an open bubble must not turn into an open layer.
  const key = `${mode}-${isTouch}-${isDisabled}`;
  if (mode === 'other') {
    return (
      <ResponsiveLayer
        key={key}
        title={title}
        about={rowName}
        isBottomAnchorAllowed={false}
        placement={placement}
        {...layer}
        trigger={({ onPress, ...props }) =>
          isPressedItself && !isDisabled ? (
            <Pressable {...props} role="button" hitSlop={8} onPress={apart(onPress)} className={className}>
              <TooltipContext.Provider value={{ mode: 'tooltip', isDisabled }}>
                {trigger({}, state)}
              </TooltipContext.Provider>
            </Pressable>
          ) : (
            withInfoButton(onPress, { ref: props.ref })
          )
        }
      >
        {content}
      </ResponsiveLayer>
    );
  }
  return (
    <Tooltip
      key={key}
      content={content}
      placement={placement}
      isDisabled={isDisabled}
      bubbleClassName={bubbleClassName}
    >
      {(props, toggle) =>
        isTouch ? (
          withInfoButton(toggle, props)
        ) : (
          <TooltipContext.Provider value={state}>
            <View className={mergeClasses(className, isDisabled && 'pointer-events-none cursor-none')}>
              {trigger(isPressedItself ? { ...props, tabIndex: 0 } : props, state)}
            </View>
          </TooltipContext.Provider>
        )
      }
    </Tooltip>
  );
}

export const ResponsiveTooltipContent = (props: ViewProps) => <View {...props} />;

/** A text of the explanation, in the colour that the bubble or layer needs. */
export function ResponsiveTooltipText({ className, ...props }: TextProps) {
  const { mode } = useContext(TooltipContext);
  return <Text className={mergeClasses('text-sm', mode === 'tooltip' && 'text-background-0', className)} {...props} />;
}

/** The text of a trigger, whose underline shows that there is an explanation. */
export function ResponsiveTooltipTriggerText({ className, ...props }: TextProps) {
  const { mode, isDisabled } = useContext(TooltipContext);
  return (
    <Text
      className={mergeClasses(
        className,
        isDisabled
          ? 'cursor-none'
          : mode === 'tooltip'
            ? 'cursor-pointer underline decoration-dotted decoration-typography-400 underline-offset-4'
            : 'cursor-help',
      )}
      {...props}
    />
  );
}
