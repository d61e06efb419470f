import { memo } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { CheckboxBox } from '../Checkbox';
import { DISABLED_LATER } from '../inputLook';
import { ResponsiveTooltip, ResponsiveTooltipText, ResponsiveTooltipTriggerText } from '../layers/ResponsiveTooltip';
import { Text } from '../Text';

/** Fingers need more room than a mouse. */
export const PERMISSION_ROW = 'min-h-11 flex-row items-center gap-2 rounded-md web:pointer-fine:min-h-9';

/** Dims only the box of a locked permission: its label stays readable. */
export const LOCKED_BOX = `opacity-40 ${DISABLED_LATER}`;

type LabelProps = { label: string; isInvalid?: boolean };

/** A label with a tooltip. */
export const TooltipSlotLabel = ({ label, title, text, isInvalid }: LabelProps & { title: string; text: string }) => (
  <ResponsiveTooltip
    title={title}
    isPressedItself
    className="shrink"
    trigger={(props) => (
      <View {...props}>
        <ResponsiveTooltipTriggerText
          className={mergeClasses('text-sm text-typography-600', isInvalid && 'text-error-600')}
        >
          {label}
        </ResponsiveTooltipTriggerText>
      </View>
    )}
  >
    <ResponsiveTooltipText>{text}</ResponsiveTooltipText>
  </ResponsiveTooltip>
);

export const LockedSlotLabel = ({ reason, ...label }: LabelProps & { reason: string }) => (
  <TooltipSlotLabel {...label} title="لا يمكن تغيير هذا الخيار" text={reason} />
);

type Props = {
  label: string;
  /** Follows the label in a quieter colour. */
  note?: string;
  checked: boolean;
  disabled?: boolean;
  /** Why it can't be changed. */
  reasonText?: string;
  /** What the permission allows, if the label doesn't say it. */
  helpText?: string;
  isInvalid?: boolean;
  onChange?: (checked: boolean) => void;
  testID?: string;
};

/** One permission of a card. Memoized, since an editor has a hundred of them. */
export const PermissionCheckboxRow = memo(function PermissionCheckboxRow({
  label: name,
  note,
  checked,
  disabled = false,
  reasonText,
  helpText,
  isInvalid = false,
  onChange,
  testID,
}: Props) {
  const isDisabled = disabled || !onChange;
  const label = note ? `${name} ${note}` : name;
  const explanation = reasonText ?? helpText;
  const toggle = () => onChange?.(!checked);
  const box = (
    <CheckboxBox
      isChecked={checked}
      className={mergeClasses(isInvalid && 'border-error-600', isDisabled && LOCKED_BOX)}
    />
  );
  const checkbox = {
    role: 'checkbox',
    'aria-checked': checked,
    'aria-label': explanation ? `${label} – ${explanation}` : label,
    disabled: isDisabled,
    onPress: toggle,
    testID,
  } as const;

  if (!explanation) {
    return (
      <Pressable {...checkbox} className={PERMISSION_ROW}>
        {box}
        <Text className={mergeClasses('shrink text-sm', isInvalid && 'text-error-600')}>
          {name}
          {note && <Text className="text-sm text-typography-500">{` ${note}`}</Text>}
        </Text>
      </Pressable>
    );
  }
  const parts = (
    <>
      <Pressable {...checkbox}>{box}</Pressable>
      {reasonText ? (
        <LockedSlotLabel label={label} reason={reasonText} isInvalid={isInvalid} />
      ) : (
        <TooltipSlotLabel label={label} title={label} text={explanation} isInvalid={isInvalid} />
      )}
    </>
  );
  // The label's tooltip is a control of its own: it can't be within a checkbox, nor within a disabled row.
  return isDisabled ? (
    <View className={PERMISSION_ROW}>{parts}</View>
  ) : (
    <Pressable accessible={false} tabIndex={-1} onPress={toggle} className={PERMISSION_ROW}>
      {parts}
    </Pressable>
  );
});
