import type { Href } from 'expo-router';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import { type ComponentType, type ReactNode, useState } from 'react';
import { type GestureResponderEvent, Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { aimProps } from '../aimProps';
import { Icon } from '../Icon';
import { leadKeyboard } from '../links/keyboardTrail';
import { LinkWithNativeFeedbackPressable } from '../links/LinkWithNativeFeedbackPressable';
import { RowNameContext } from '../rowName';
import { Text } from '../Text';

type Props = {
  main: ReactNode;
  /** False where `main` is more than a text. */
  wrapMainWithText?: boolean;
  /** The second line. */
  sub?: ReactNode;
  /** Wraps `sub`, such as `HStackWithDividers`. */
  subWrapper?: ComponentType<{ children: ReactNode }>;
  subClassName?: string;
  /** A second line that also takes the width below `side`. */
  fullWidthSub?: ReactNode;
  /** An avatar or an icon before the text. */
  media?: ReactNode;
  /** Amounts and badges after the text. */
  side?: ReactNode;
  /** Controls at the end of the row: pressing them doesn't press the row. */
  actions?: ReactNode;
  actionsStart?: ReactNode;
  /** Every other row is shaded. */
  variant?: 'odd' | 'even';
  /** The row's record is open beside the list. */
  isActive?: boolean;
  /** Shows a chevron, as the row leads to another screen. */
  navigates?: boolean;
  href?: Href;
  push?: boolean;
  replace?: boolean;
  /**
   * Names a row whose `main` holds controls of its own. The row is pressed beneath its content then: what is no control
   * must let presses through, with `pointerEvents="none"`, and what stands around a control, with "box-none".
   */
  label?: string;
  /** The name that is added to the labels of its controls, if neither `main` nor `label` names the row. */
  name?: string;
  /** Whether a row that is pressed to be chosen is ticked. */
  isChecked?: boolean;
  /** Called when the press begins, to prefetch what the row leads to. */
  onPressIn?: () => void;
  /** Called before the row leads anywhere. */
  onActivate?: () => void;
  onPress?: () => void;
  className?: string;
  testID?: string;
};

/**
 * A row of a list: who, then what, then how much.
 *
 *     <ListDetailItem main={name} sub={phone} side={<Balance />} href={`/patients/${id}`} actions={<PatientMenu />} />
 */
export function ListDetailItem({
  main,
  wrapMainWithText = true,
  sub,
  subWrapper: SubWrapper,
  subClassName,
  fullWidthSub,
  media,
  side,
  actions,
  actionsStart,
  variant,
  isActive = false,
  navigates = false,
  href,
  push,
  replace,
  label,
  name = label ?? (typeof main === 'string' ? main : undefined),
  isChecked,
  onPressIn,
  onActivate,
  onPress,
  className,
  testID,
}: Props) {
  const [isPressed, setIsPressed] = useState(false);
  const canBePressed = Boolean(href || onPress || onActivate);
  const secondLook = mergeClasses('text-typography-500 text-xs', subClassName);

  const focusLook = 'web:focus-visible:-outline-offset-2';
  const bodyLook = 'min-h-14 flex-row items-center gap-3 px-edge py-2';
  const around = label === undefined ? undefined : 'box-none';
  const body = {
    testID,
    className: `min-w-0 flex-1 ${bodyLook} ${focusLook}`,
    children: (
      <>
        {media}
        <View pointerEvents={around} className="min-w-0 flex-1">
          <View pointerEvents={around} className="flex-row items-center gap-3">
            <View pointerEvents={around} className="min-w-0 flex-1">
              {wrapMainWithText ? <Text className="font-medium">{main}</Text> : main}
              {sub ? <Second look={secondLook}>{SubWrapper ? <SubWrapper>{sub}</SubWrapper> : sub}</Second> : null}
            </View>
            {side}
          </View>
          {fullWidthSub ? <Second look={secondLook}>{fullWidthSub}</Second> : null}
        </View>
        {navigates && <Icon as={ChevronLeft} className="size-5 text-typography-500" />}
      </>
    ),
  };
  const isLayered = canBePressed && label !== undefined;
  const aim = aimProps(onPressIn);
  const press = {
    'aria-current': isActive ? ('true' as const) : undefined,
    ...(isLayered ? { className: `absolute inset-0 ${focusLook}`, 'aria-label': label } : body),
    ...aim,
    onPressIn: () => {
      setIsPressed(true);
      aim.onPressIn();
    },
    onPressOut: () => setIsPressed(false),
    onPress: (event: GestureResponderEvent) => {
      leadKeyboard(event);
      onActivate?.();
      // Deferred until the link has navigated.
      if (onPress) queueMicrotask(onPress);
    },
  };

  const pressed = href ? (
    <LinkWithNativeFeedbackPressable href={href} push={push} replace={replace} {...press} />
  ) : (
    <Pressable role={isChecked === undefined ? 'button' : 'checkbox'} aria-checked={isChecked} {...press} />
  );

  return (
    <RowNameContext value={name}>
      <View
        className={mergeClasses(
          'flex-row items-center',
          variant === 'odd' && 'bg-background-50',
          canBePressed && 'web:hover:bg-background-100',
          isActive && 'bg-primary-100 web:hover:bg-primary-100',
          isPressed && 'bg-background-200',
          className,
        )}
      >
        {isLayered ? (
          <View testID={testID} className="min-w-0 flex-1">
            {pressed}
            <View pointerEvents="box-none" className={bodyLook}>
              {body.children}
            </View>
          </View>
        ) : canBePressed ? (
          pressed
        ) : (
          <View {...body} />
        )}
        {(actionsStart || actions) && (
          <View className="flex-row items-center gap-2 pe-edge">
            {actionsStart}
            {actions}
          </View>
        )}
      </View>
    </RowNameContext>
  );
}

const Second = ({ look, children }: { look: string; children: ReactNode }) =>
  typeof children === 'string' ? <Text className={look}>{children}</Text> : children;
