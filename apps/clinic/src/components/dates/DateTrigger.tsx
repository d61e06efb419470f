import CalendarDays from 'lucide-react-native/icons/calendar-days';
import X from 'lucide-react-native/icons/x';
import { type ReactNode, type Ref, useState } from 'react';
import { TextInput, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { useFieldMessage } from '../Field';
import { fieldButtonKeys } from '../fieldButton';
import type { IconComponent } from '../Icon';
import { IconButton } from '../IconButton';
import { inputLook } from '../inputLook';
import type { TriggerProps } from '../layers/ResponsiveLayer';
import { placeholderLook } from '../placeholderLook';
import { selectOnFocus } from '../selectOnFocus';
import { useIsTouch } from '../viewport';

type DateTriggerProps = Pick<TriggerProps, 'ref' | 'onPress'> & {
  inputRef?: Ref<TextInput>;
  label?: string;
  /** The chosen value in the form in which people type it, or what they are typing. */
  text: string;
  /** The chosen value in its readable form, shown until somebody types. */
  chosen?: ReactNode;
  placeholder: string;
  /** Says what the button does. */
  openLabel: string;
  icon?: IconComponent;
  isOpen: boolean;
  isInvalid?: boolean;
  isClearable?: boolean;
  /** The field has little room: on touch screens, where all of it opens the picker, it has no button. */
  isNarrow?: boolean;
  isDisabled?: boolean;
  isReadOnly?: boolean;
  onChangeText: (typed: string) => void;
  onFocus?: () => void;
  onBlur: () => void;
  onClear: () => void;
  className?: string;
  testID?: string;
};

/** The field of a date or time: typed in any digits, or chosen in a picker, which a touch anywhere on it opens. */
export function DateTrigger({
  ref,
  inputRef,
  onPress,
  label,
  text,
  chosen,
  placeholder,
  openLabel,
  icon = CalendarDays,
  isOpen,
  isInvalid,
  isClearable,
  isNarrow = false,
  isDisabled = false,
  isReadOnly = false,
  onChangeText,
  onFocus,
  onBlur,
  onClear,
  className,
  testID,
}: DateTriggerProps) {
  const message = useFieldMessage();
  const isFixed = isDisabled || isReadOnly;
  const isTouch = useIsTouch();
  const press = isTouch && !isFixed ? onPress : undefined;
  const [isFocused, setIsFocused] = useState(false);
  // Tab leads from field to field: otherwise a space that is meant for the next one presses a button of this one.
  const tabIndex = isTouch ? undefined : -1;
  const focus = () => {
    setIsFocused(true);
    onFocus?.();
  };
  const isRead = Boolean(chosen) && (isTouch || !isFocused);
  const isEmptiable = isClearable && !isFixed && text !== '';
  return (
    <View
      ref={ref}
      {...fieldButtonKeys(onPress, isFixed)}
      className={mergeClasses(
        inputLook({ isInvalid, isDisabled, isReadOnly, isFocused: isOpen }),
        'flex-row items-center px-0 focus-within:border-primary-600',
        className,
      )}
    >
      <View className="h-full min-w-0 flex-1">
        <TextInput
          ref={inputRef}
          aria-label={label ?? placeholder}
          aria-invalid={isInvalid}
          {...message}
          editable={!isFixed}
          testID={testID}
          placeholder={placeholder}
          {...placeholderLook}
          value={text}
          onChangeText={onChangeText}
          // What is typed after a click takes the place of the former value, also if the click was beside it.
          {...(isTouch ? { onFocus: focus } : selectOnFocus(focus))}
          onBlur={() => {
            setIsFocused(false);
            onBlur();
          }}
          // The keyboard on the screen would cover the picker; a real one still types here.
          inputMode={isTouch ? 'none' : undefined}
          showSoftInputOnFocus={!isTouch}
          {...{ onPress: press, onClick: press }}
          className={mergeClasses(
            'h-full w-full px-3 text-start font-sans text-base text-typography-900 outline-0',
            isRead && 'opacity-0',
          )}
        />
        {isRead && (
          <View aria-hidden className="pointer-events-none absolute inset-0 ps-3 pe-1">
            {chosen}
          </View>
        )}
      </View>
      {isEmptiable && <IconButton icon={X} label="تفريغ الحقل" onPress={onClear} tabIndex={tabIndex} />}
      {/* Touch screens have room for one button only, and there the whole field opens the picker. */}
      {!(isTouch && (isEmptiable || isNarrow)) && (
        <IconButton
          icon={icon}
          label={openLabel}
          disabled={isFixed}
          onPress={onPress}
          tabIndex={tabIndex}
          testID={testID && `${testID}-open`}
        />
      )}
    </View>
  );
}
