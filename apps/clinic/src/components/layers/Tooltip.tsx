/*
 * Draws a bubble beside a trigger that the caller renders itself. `useBubble` holds the open state
 * and supplies handlers, which reach the control through a render function and must be spread on
 * it, or nothing opens the bubble by hovering. The bubble finds its place by the `anchorRef` from
 * the same hook. Where `popups` is undefined, only the trigger is drawn. The other components here
 * are built on `Tooltip` and differ in who receives the handlers.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Text } from '../Text';
import { useIsTouch } from '../viewport';
import { popups } from './popups';
import type { Placement } from './popups.types';
import { type BubbleTriggerProps, useBubble } from './useBubble';
import type { OpenState } from './useOpenState';

type Props = OpenState & {
  content: ReactNode;
  placement?: Placement;
  isDisabled?: boolean;
  bubbleClassName?: string;
  /**
   * `toggle` is `hide` or `open`, chosen by the state of the latest render, so take it anew from
   * each call instead of keeping it.
   */
  children: (props: BubbleTriggerProps, toggle: () => void) => ReactNode;
};

/** A bubble beside a control. On touch screens, only `toggle` opens it. */
export function Tooltip({ content, placement = 'bottom', isDisabled, bubbleClassName, children, ...openState }: Props) {
  const { id, isOpen, open, hide, anchorRef, triggerProps } = useBubble({ isDisabled, ...openState });
  return (
    <>
      {children(triggerProps, isOpen ? hide : open)}
      {popups && (
        <popups.Bubble
          id={id}
          isOpen={isOpen}
          onClose={hide}
          anchorRef={anchorRef}
          placement={placement}
          className={bubbleClassName}
        >
          {content}
        </popups.Bubble>
      )}
    </>
  );
}

export const TooltipText = ({ children }: { children: ReactNode }) => (
  <Text className="text-background-0 text-sm">{children}</Text>
);

type HoverOnlyProps = {
  label: string;
  placement?: Placement;
  children: (props: Partial<BubbleTriggerProps>) => ReactNode;
};

/** Shows the name of an icon button while the mouse is over it. */
export function HoverOnlyTooltip({ label, placement = 'bottom', children }: HoverOnlyProps) {
  // Without handlers, the control works as if no tooltip were around it. A switch between touch
  // and mouse changes the root element, so the control is mounted anew.
  if (useIsTouch()) return children({});
  return (
    <Tooltip placement={placement} content={<TooltipText>{label}</TooltipText>}>
      {(props) => children(props)}
    </Tooltip>
  );
}

/**
 * While disabled, `children` gets `isDisabled` alone, since the handlers sit on the focusable box;
 * otherwise it gets both and must spread the handlers itself.
 */
type EvenIfDisabledProps = {
  isDisabled: boolean;
  tooltipContent: (state: { isDisabled: boolean }) => ReactNode;
  children: (props: Partial<BubbleTriggerProps> & { isDisabled: boolean }) => ReactNode;
};

/** Explains a control also while it is disabled: then it has no pointer events, so a box around it handles them. */
export const WithTooltipEvenIfDisabled = ({ isDisabled, tooltipContent, children }: EvenIfDisabledProps) => (
  <Tooltip placement="top" content={tooltipContent({ isDisabled })}>
    {(props) =>
      isDisabled ? (
        <View tabIndex={0} {...props}>
          {children({ isDisabled })}
        </View>
      ) : (
        children({ ...props, isDisabled })
      )
    }
  </Tooltip>
);
