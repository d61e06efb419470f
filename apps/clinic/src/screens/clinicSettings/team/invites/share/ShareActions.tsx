/*
 * Lays out the ways to send a message as one row of joined buttons, with the less prominent ones
 * in a menu at its end. Each button gets its place in the row from its index, and the first also
 * takes the initial focus. On a mobile viewport the labels are visible; elsewhere only the icons
 * are, and tooltips show the labels.
 */
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import type { MutableRefObject, Ref } from 'react';
import { ScrollView, View } from 'react-native';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '#/components/Button';
import type { FocusRef } from '#/components/layers/Modal.types';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { HoverOnlyTooltip, Tooltip, TooltipText } from '#/components/layers/Tooltip';
import { useIsMobile } from '#/components/viewport';
import type { ShareMessageAction, useShareMessageActions } from './useShareMessageActions';

/**
 * Follows the result of the hook, so a caller can spread that result straight into this component.
 */
type Props = ReturnType<typeof useShareMessageActions> & { initialFocusRef?: FocusRef };

/** A row of joined buttons for the ways to send a message. */
export function ShareActions({
  mainActions,
  moreMenuActions,
  copyTooltipProps,
  copyTooltipText,
  initialFocusRef,
}: Props) {
  const isCompact = useIsMobile();
  const hasMenu = moreMenuActions.length > 0;
  // The index of the row's last button, counting the menu as one more. Three main actions give 3
  // with a menu, which no main action reaches, and 2 without.
  const last = mainActions.length - (hasMenu ? 0 : 1);
  return (
    <ScrollView horizontal className="grow-0" contentContainerClassName="grow justify-center">
      <View className="flex-row">
        {mainActions.map((action, index) => {
          // A lone button without a menu has `last` 0 and gets no part, so it isn't shaped as one
          // end of a row. One action with a menu has `last` 1: the action is 'first' and the menu
          // button 'last'.
          const place = {
            part: index === 0 ? (last > 0 ? 'first' : undefined) : index < last ? 'middle' : 'last',
            focusRef: index === 0 ? initialFocusRef : undefined,
          } as const;
          // The tooltip's text also replaces the button's label, so `label` must come after the
          // spread of `action`.
          if (action.id === 'copy') {
            return (
              <Tooltip key="copy" {...copyTooltipProps} content={<TooltipText>{copyTooltipText}</TooltipText>}>
                {(props) => <ShareButton {...props} {...place} {...action} label={copyTooltipText} />}
              </Tooltip>
            );
          }
          // The label is already visible here, so a tooltip would only repeat it.
          if (isCompact) return <ShareButton key={action.id} {...place} {...action} />;
          return (
            <HoverOnlyTooltip key={action.id} label={action.label}>
              {(props) => <ShareButton {...props} {...place} {...action} />}
            </HoverOnlyTooltip>
          );
        })}
        {hasMenu && (
          <ResponsiveMenu
            placement="bottom right"
            offset={5}
            trigger={(props) => <ShareButton {...props} part="last" id="more" label="المزيد" icon={Ellipsis} />}
          >
            {({ Item, Icon, Label }) =>
              moreMenuActions.map(({ id, label, icon, onPress }) => (
                <Item key={id} textValue={label} testID={`share-${id}`} onPress={onPress}>
                  <Icon as={icon} />
                  <Label>{label}</Label>
                </Item>
              ))
            }
          </ResponsiveMenu>
        )}
      </View>
    </ScrollView>
  );
}

type ShareButtonProps = Omit<ButtonProps, 'id'> &
  Pick<ShareMessageAction, 'label' | 'icon'> & { id: string; focusRef?: FocusRef };

/**
 * Handles both forms of ref, a function or an object; the cast is needed because `current` may be
 * typed as read-only.
 */
const fill = (ref: Ref<View> | FocusRef | undefined, button: View | null) => {
  if (typeof ref === 'function') ref(button);
  else if (ref) (ref as MutableRefObject<View | null>).current = button;
};

/**
 * Needs two refs on one button: `ref` from the tooltip or menu around it, and `focusRef` for the
 * initial focus. Passing only one on would break the other. `props` is spread after the defaults,
 * so a caller can override them.
 */
function ShareButton({ id, label, icon, ref, focusRef, ...props }: ShareButtonProps) {
  const isCompact = useIsMobile();
  return (
    <Button
      ref={(button) => {
        fill(ref, button);
        fill(focusRef, button);
      }}
      variant="outline"
      className={isCompact ? undefined : 'px-3'}
      testID={`share-${id}`}
      {...props}
    >
      <ButtonIcon as={icon} />
      <ButtonText className={isCompact ? undefined : 'sr-only'}>{label}</ButtonText>
    </Button>
  );
}
