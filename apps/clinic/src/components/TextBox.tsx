import { dropDirectionMarks } from '@quorvelane/domain/arabic';
import Eye from 'lucide-react-native/icons/eye';
import EyeOff from 'lucide-react-native/icons/eye-off';
import { type Ref, useState } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { useFieldMessage } from './Field';
import { fieldButton, fieldButtonKeys } from './fieldButton';
import { Icon, type IconComponent } from './Icon';
import { IconButton } from './IconButton';
import { inputLook } from './inputLook';
import { placeholderLook } from './placeholderLook';

export type TextBoxProps = TextInputProps & {
  ref?: Ref<TextInput>;
  isInvalid?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  /** Shown at the end of the box. */
  icon?: IconComponent;
  /** For phone numbers and codes, whose groups of Arabic digits would otherwise stand in reverse order. */
  isLeftToRight?: boolean;
};

/** An ordinary space reverses the order of groups of Arabic digits; a no-break space is part of their number. */
export const keepGroupsInOrder = (text: string) => text.replace(/(\p{Nd}) (?=\p{Nd})/gu, '$1\u00a0');

/** A text input without a label. */
export function TextBox({
  isInvalid = false,
  isDisabled = false,
  isReadOnly,
  icon,
  isLeftToRight = false,
  className,
  onChangeText,
  ...props
}: TextBoxProps) {
  const message = useFieldMessage();
  // A copied address or code may contain invisible direction marks, which would make it a different one.
  const isCode = isLeftToRight || props.inputMode === 'email';
  const box = (
    <TextInput
      aria-invalid={isInvalid}
      {...message}
      editable={!isDisabled && !isReadOnly}
      {...placeholderLook}
      // Enter hides a phone's keyboard. Browsers know only `blurOnSubmit`; there, the field keeps the focus.
      submitBehavior={props.multiline ? undefined : 'blurAndSubmit'}
      blurOnSubmit={false}
      className={mergeClasses(
        inputLook({ isInvalid, isDisabled, isReadOnly }),
        // Grows with its text up to a limit, in browsers that support that: there is no corner to resize it by.
        props.multiline && 'h-auto max-h-60 min-h-20 resize-none py-2.5 web:field-sizing-content',
        icon && 'pe-10',
        isLeftToRight && 'text-right',
        className,
      )}
      // Browsers would otherwise begin the placeholder of an empty box from the left.
      {...(props.value === '' ? { dir: 'rtl' } : isLeftToRight && { dir: 'ltr' })}
      {...props}
      onChangeText={isCode ? (text) => onChangeText?.(dropDirectionMarks(text)) : onChangeText}
      value={isLeftToRight && props.value ? keepGroupsInOrder(props.value) : props.value}
    />
  );
  if (!icon) return box;
  return (
    <View className="justify-center">
      {box}
      <View pointerEvents="none" className="absolute end-3">
        <Icon as={icon} className="size-5 text-typography-500" />
      </View>
    </View>
  );
}

/** A password: hidden, until its owner wants to see it. */
export function PasswordBox({
  allowRevealingPassword = true,
  className,
  ...props
}: TextBoxProps & { allowRevealingPassword?: boolean }) {
  const [isRevealed, setIsRevealed] = useState(false);
  const toggle = () => setIsRevealed(!isRevealed);
  return (
    <View {...fieldButtonKeys(toggle, !allowRevealingPassword)} className="justify-center">
      <TextBox
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="new-password"
        {...props}
        secureTextEntry={!allowRevealingPassword || !isRevealed}
        // Room for the button, which is on the left. In browsers, a Latin password turns the input left to right, and
        // then its end is on the right: there, the sides are named.
        className={mergeClasses(allowRevealingPassword && 'pe-12 web:rtl:pr-3 web:rtl:pl-12', className)}
      />
      {allowRevealingPassword && (
        <IconButton
          {...fieldButton}
          icon={isRevealed ? EyeOff : Eye}
          label={isRevealed ? 'إخفاء كلمة المرور' : 'إظهار كلمة المرور'}
          onPress={toggle}
          className="absolute end-0"
        />
      )}
    </View>
  );
}
