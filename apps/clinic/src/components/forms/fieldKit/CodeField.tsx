import { useLocale } from '#/library/locale/LocaleProvider';
import { normalizeCodeInput } from '#/utils/normalizeCodeInput';
import { required } from '../validators';
import { TextField, type TextFieldProps } from './textFields';
import { useSubmitProps } from './useSubmitProps';

export const CODE_LENGTH = 6;

/** Counts digits, not characters: a pasted "123 456" is a whole code. */
const keepCode = (typed: string) => new RegExp(`^(\\P{Nd}*\\p{Nd}){0,${CODE_LENGTH}}`, 'u').exec(typed)?.[0] ?? '';

/** A one-time code in digits of any script, as it is typed, pasted or filled in from a message. */
export function CodeField<Values>(props: TextFieldProps<Values>) {
  const { numberFormatter } = useLocale();
  return (
    <TextField<Values>
      label="رمز التحقق"
      placeholder={`أدخل الرمز المكون من ${numberFormatter.format(CODE_LENGTH)} أرقام`}
      inputMode="numeric"
      isLeftToRight
      autoComplete="one-time-code"
      autoCapitalize="none"
      autoFocus
      returnKeyType="done"
      onSubmitEditing={useSubmitProps().onPress}
      validate={required}
      parse={keepCode}
      {...props}
    />
  );
}

/** The code as the service expects it: in Western digits, without spaces. */
export const readCode = (typed: unknown) => normalizeCodeInput(String(typed ?? ''));
