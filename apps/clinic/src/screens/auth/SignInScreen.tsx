/*
 * Signs a user in by e-mail and password and sends anyone who has a session to the patients page.
 * Input is checked locally first, then passed to the auth client, and either stage reports through
 * the same errors state. Success isn't handled in the submit function: the session hook rerenders
 * the screen, which then redirects. A notice about an incomplete wipe is fetched once on mount.
 */
import { isAuthRetryableFetchError } from '@supabase/auth-js';
import { Redirect } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, type TextInput, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { Button, ButtonText } from '../../components/Button';
import { Text } from '../../components/Text';
import { TextField } from '../../components/TextField';
import { getAuthErrorMessage, isPasswordFieldError } from '../../library/session/getAuthErrorMessage';
import { supabase$ } from '../../library/session/supabase';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { INCOMPLETE_WIPE_MESSAGE, takeIncompleteWipeNotice } from '../../library/signOut/incompleteWipe';

type Errors = { email?: string; password?: string; form?: string };

/**
 * Returns an empty object when both fields are filled. The address is trimmed but the password
 * isn't: ('  ', '') gives two errors, while a password of one space passes, since spaces may
 * belong to it.
 */
const check = (email: string, password: string): Errors => ({
  ...(email.trim() ? {} : { email: 'اكتب بريدك الإلكتروني' }),
  ...(password ? {} : { password: 'اكتب كلمة المرور' }),
});

/**
 * Turns an auth error into the same shape as check. Connection trouble belongs to no field and
 * goes to the form; other errors go under the password or to the form, depending on
 * isPasswordFieldError.
 */
const explain = (error: unknown): Errors => {
  if (isAuthRetryableFetchError(error)) {
    return { form: 'لا يمكن الوصول إلى الخادم. تحقّق من اتصالك بالإنترنت ثم حاول مرة أخرى.' };
  }
  return { [isPasswordFieldError(error) ? 'password' : 'form']: getAuthErrorMessage(error) };
};

export function SignInScreen() {
  const [session] = useSupabaseSession();
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [errors, setErrors] = useState<Errors>({});
  const [isBusy, setIsBusy] = useState(false);
  const [isWipeIncomplete, setIsWipeIncomplete] = useState(false);
  const passwordInput = useRef<TextInput>(null);

  useEffect(() => {
    void takeIncompleteWipeNotice().then(setIsWipeIncomplete);
  }, []);

  // Stands after the hooks, because React needs them to run in the same order on every render.
  if (session) return <Redirect href="/patients" />;

  const signIn = async () => {
    const missing = check(email, password);
    // Also clears the messages of the previous attempt, since check returns an empty object for
    // complete input.
    setErrors(missing);
    // The keyboard's go key calls signIn as well as the button, so the busy check can't be left to
    // the button alone.
    if (isBusy || missing.email || missing.password) return;
    setIsBusy(true);
    // Refused credentials arrive as a returned error, not as an exception.
    const { error } = await supabase$.peek().auth.signInWithPassword({ email: email.trim(), password });
    setIsBusy(false);
    if (error) setErrors(explain(error));
  };

  return (
    <SafeAreaView style={{ flex: 1 }}>
      <ScrollView
        className="bg-background-0"
        contentContainerClassName="grow items-center justify-center px-4 py-12"
        keyboardShouldPersistTaps="handled"
      >
        <View className="w-full max-w-96">
          <Text className="font-semibold text-primary-700 text-xl">كورفيلان</Text>
          <Text role="heading" className="mt-2 mb-6 font-semibold text-2xl">
            تسجيل الدخول
          </Text>
          {isWipeIncomplete ? (
            <Text role="alert" className="mb-4 rounded-md bg-warning-100 p-3 text-sm text-warning-900">
              {INCOMPLETE_WIPE_MESSAGE}
            </Text>
          ) : null}
          <TextField
            label="البريد الإلكتروني"
            value={email}
            onChangeText={setEmail}
            error={errors.email}
            autoFocus
            autoCapitalize="none"
            autoComplete="email"
            inputMode="email"
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => passwordInput.current?.focus()}
          />
          <TextField
            ref={passwordInput}
            label="كلمة المرور"
            value={password}
            onChangeText={setPassword}
            error={errors.password}
            secureTextEntry
            autoCapitalize="none"
            autoComplete="current-password"
            returnKeyType="go"
            onSubmitEditing={signIn}
          />
          {errors.form ? (
            <Text role="alert" className="mb-4 text-error-600 text-sm">
              {errors.form}
            </Text>
          ) : null}
          <Button isLoading={isBusy} onPress={signIn} testID="sign-in-button">
            <ButtonText>دخول</ButtonText>
          </Button>
        </View>
      </ScrollView>
    </SafeAreaView>
  );
}
