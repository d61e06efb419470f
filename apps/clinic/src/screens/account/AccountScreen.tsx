/*
 * Renders the account page: the user's name and email, a notice while the session is expired, the
 * choice of clinic and the sign-out button. Each part reads its own state through hooks, so the
 * notice comes and goes with the shared expiry flag without involving the rest of the page.
 * Choosing a clinic writes to the organization context and leaves for the patients, while signing
 * in again drops the old session before it leads to the sign-in route.
 */
import { useValue } from '@legendapp/state/react';
import { useRouter } from 'expo-router';
import Check from 'lucide-react-native/icons/check';
import LogOut from 'lucide-react-native/icons/log-out';
import { Pressable, ScrollView, View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '../../components/Button';
import { Icon } from '../../components/Icon';
import { ScreenHeader } from '../../components/ScreenHeader';
import { Text } from '../../components/Text';
import { createLogger } from '../../library/logging/createLogger';
import { dropExpiredSessionForReauth } from '../../library/session/dropExpiredSessionForReauth';
import { sessionExpired$ } from '../../library/session/state';
import { useSupabaseSession } from '../../library/session/useSupabaseSession';
import { useNullableOrganization } from '../../library/user/organizationContext';
import { useUser } from '../../library/user/userContext';
import { getFullName } from '../../utils/getFullName';
import { useAskAndSignOut } from './useAskAndSignOut';

const logger = createLogger('Account');

/** Who is signed in, which clinic is open, and the way out. */
export function AccountScreen() {
  const [session] = useSupabaseSession();
  // The profile can be absent; the name is then an empty text, while the email comes from the
  // session and doesn't depend on it.
  const { profile } = useUser();
  const signOut = useAskAndSignOut();
  return (
    <ScrollView className="flex-1 bg-background-0" contentContainerClassName="mx-auto w-full max-w-160 pb-8">
      <ScreenHeader title="الحساب" />
      <View className="gap-1 px-4">
        <Text className="font-medium">{profile ? getFullName(profile) : ''}</Text>
        <Text className="text-sm text-typography-500">{session?.user.email}</Text>
      </View>
      <ExpiredSession />
      <Clinics />
      <View className="mt-8 items-start px-4">
        <Button variant="outline" action="negative" testID="sign-out-button" onPress={signOut}>
          <ButtonIcon as={LogOut} />
          <ButtonText>تسجيل الخروج</ButtonText>
        </Button>
      </View>
    </ScrollView>
  );
}

/** The clinic stays open while the session is expired; only signing in again sends what waits. */
function ExpiredSession() {
  const router = useRouter();
  const isExpired = useValue(sessionExpired$);
  // Returns only after the hooks above, which have to run in the same order on every render.
  if (!isExpired) return null;
  const signInAgain = async () => {
    // A failure is logged and swallowed here, so the user still reaches the sign-in page instead
    // of being stuck on the notice.
    await dropExpiredSessionForReauth().catch((error) => logger.error('The expired session was not ended', error));
    // Replaces this page, so that going back from the sign-in doesn't return to it.
    router.replace('/auth');
  };
  return (
    <View role="status" className="mx-4 mt-4 items-start gap-3 rounded-lg bg-warning-100 p-4">
      <Text className="text-sm text-warning-900">
        انتهت صلاحية الجلسة. سجّل الدخول مجددًا لإرسال تغييراتك إلى الخادم.
      </Text>
      <Button onPress={signInAgain}>
        <ButtonText>تسجيل الدخول</ButtonText>
      </Button>
    </View>
  );
}

function Clinics() {
  const router = useRouter();
  // Without an open clinic no radio is checked, as no id in the list equals the missing one.
  const { organizationId, allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  return (
    <View role="radiogroup" aria-label="العيادة">
      <Text role="heading" className="px-4 pt-6 pb-2 font-semibold text-sm text-typography-700">
        العيادة
      </Text>
      {allOrganizations.map(({ id, name }) => (
        <Pressable
          key={id}
          role="radio"
          aria-checked={id === organizationId}
          onPress={() => {
            // The clinic is selected before navigating, so the patients page is asked for with the
            // new choice already made. Pressing the clinic that is already open takes the same
            // path and simply leads to its patients.
            setSelectedOrganizationId(id);
            router.navigate('/patients');
          }}
          className={`min-h-14 flex-row items-center gap-3 px-4 active:bg-background-200 ${id === organizationId ? 'bg-primary-100' : 'web:hover:bg-background-100'}`}
        >
          <Text className="flex-1 font-medium">{name}</Text>
          {id === organizationId ? <Icon as={Check} className="size-5 text-primary-700" /> : null}
        </Pressable>
      ))}
    </View>
  );
}
