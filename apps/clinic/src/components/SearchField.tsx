import Search from 'lucide-react-native/icons/search';
import X from 'lucide-react-native/icons/x';
import { type Ref, useImperativeHandle, useRef } from 'react';
import { TextInput, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { IconButton } from './IconButton';
import { HoverOnlyTooltip } from './layers/Tooltip';
import { placeholderLook } from './placeholderLook';
import { Spinner } from './Spinner';
import { useIsTouch } from './viewport';

type Props = {
  ref?: Ref<{ focus: () => void }>;
  value: string;
  onChangeText: (text: string) => void;
  label?: string;
  isDisabled?: boolean;
  /** The search is running: shows a spinner. */
  isBusy?: boolean;
  autoFocus?: boolean;
  className?: string;
  /** Also names the button that empties the field: "-clear" is put after it. */
  testID?: string;
};

/** The search over a list. */
export function SearchField({
  ref,
  value,
  onChangeText,
  label = 'بحث',
  isDisabled = false,
  isBusy = false,
  autoFocus,
  className,
  testID,
}: Props) {
  const input = useRef<TextInput>(null);
  useImperativeHandle(ref, () => ({ focus: () => input.current?.focus() }), []);
  const height = useIsTouch() ? 'h-11' : 'h-9';
  return (
    <View
      className={mergeClasses(
        'min-w-0 flex-1 flex-row items-center gap-2 rounded-md bg-background-100 ps-3',
        'outline-primary-600 focus-within:outline-2',
        height,
        // The padding is outside the input: within it, it would change sides with the direction of the first letter.
        !value && 'pe-3',
        isDisabled && 'opacity-40',
        className,
      )}
    >
      <Icon as={Search} className="size-5 text-typography-500" />
      <TextInput
        ref={input}
        role="searchbox"
        aria-label={label}
        placeholder={label}
        {...placeholderLook}
        autoCapitalize="none"
        autoCorrect={false}
        // Enter hides a phone's keyboard. Browsers know only `blurOnSubmit`; there, the field keeps the focus.
        submitBehavior="blurAndSubmit"
        blurOnSubmit={false}
        editable={!isDisabled}
        autoFocus={autoFocus}
        value={value}
        onChangeText={onChangeText}
        testID={testID}
        className={mergeClasses('min-w-0 flex-1 text-start font-sans text-base text-typography-900 outline-0', height)}
      />
      {isBusy && <Spinner label="جارٍ البحث" />}
      {value !== '' && (
        <HoverOnlyTooltip label="تفريغ الحقل">
          {(props) => (
            <IconButton
              {...props}
              icon={X}
              label="تفريغ الحقل"
              testID={testID && `${testID}-clear`}
              className={mergeClasses(height, 'w-9')}
              onPress={() => {
                onChangeText('');
                // Deferred, since the press itself moves the focus to the button.
                setTimeout(() => input.current?.focus());
              }}
            />
          )}
        </HoverOnlyTooltip>
      )}
    </View>
  );
}
