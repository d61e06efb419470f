/*
 * Draws a button that shows the current choice, and a menu made from `entries`. It keeps no state
 * of its own: the key of a pressed entry goes to `onChoose`, and the tick and the button change
 * only once the caller passes another `chosen` and `current`.
 */
import ChevronDown from 'lucide-react-native/icons/chevron-down';
import type { ComponentProps } from 'react';
import { Button, ButtonIcon, type ButtonProps, ButtonText } from '../Button';
import type { IconComponent } from '../Icon';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';

type Props<Key extends string> = Pick<ComponentProps<typeof ResponsiveMenu>, 'placement'> &
  Pick<ButtonProps, 'variant' | 'size' | 'isDisabled' | 'testID' | 'className'> & {
    /** Names the choice: "ترتيب القائمة". */
    label: string;
    icon: IconComponent;
    /** The current choice, as the button shows it. */
    current: string;
    /**
     * Leaves out the text, which stays in the button's `aria-label`. The arrow goes with it unless
     * `isArrowHidden` is given.
     */
    isCurrentHidden?: boolean;
    isArrowHidden?: boolean;
    entries: readonly { key: Key; label: string }[];
    /**
     * Compared with the key of each entry; if none is equal, no entry is ticked.
     */
    chosen: string;
    onChoose: (key: Key) => void;
  };

/** A button that shows how a list is arranged, with a menu of the other ways. */
export function ChoiceMenu<Key extends string>({
  label,
  icon,
  current,
  isCurrentHidden = false,
  isArrowHidden = isCurrentHidden,
  entries,
  chosen,
  onChoose,
  placement = 'bottom left',
  ...button
}: Props<Key>) {
  // The button's `aria-label` comes after both spreads, so neither can replace it.
  return (
    <ResponsiveMenu
      label={label}
      placement={placement}
      onAction={(key) => onChoose(key as Key)}
      trigger={(props) => (
        <Button {...props} action="secondary" {...button} aria-label={`${label}: ${current}`}>
          <ButtonIcon as={icon} />
          {!isCurrentHidden && <ButtonText numberOfLines={1}>{current}</ButtonText>}
          {!isArrowHidden && <ButtonIcon as={ChevronDown} />}
        </Button>
      )}
    >
      {({ Item, Label }) =>
        entries.map((entry) => (
          <Item key={entry.key} isChecked={entry.key === chosen} textValue={entry.label}>
            <Label>{entry.label}</Label>
          </Item>
        ))
      }
    </ResponsiveMenu>
  );
}
