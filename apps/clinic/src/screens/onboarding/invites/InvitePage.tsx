/*
 * Picks a view by the state of the session: nothing while it is being fetched or the user is
 * signing out, a redirect if the second factor is due, a landing with two buttons if there is no
 * session, and otherwise the step that finds and answers invitations. An expired session is still
 * a session here, so it reaches the signed-in branch, which decides between a notice alone and a
 * notice above the invitations. Clinics joined in FindInviteStep come back through onJoined and
 * are handed to OpenJoinedClinic, which selects one and then has the navigation reset.
 */
import { useValue } from '@legendapp/state/react';
import { Redirect, router, useNavigation } from 'expo-router';
import CloudOff from 'lucide-react-native/icons/cloud-off';
import { type ComponentType, type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button, ButtonText } from '#/components/Button';
import { AuthFrame, AuthScrollView } from '#/components/entry/AuthFrame';
import { AuthPage } from '#/components/entry/AuthPage';
import { Logo } from '#/components/icons/Logo';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { needsMfaVerification } from '#/library/session/assuranceLevels';
import { explicitSignOut$, sessionExpired$ } from '#/library/session/state';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { AppTRPCProvider } from '#/library/signedIn/AppTRPCProvider';
import { leaveTo } from '#/library/signOut/leaveTo';
import { forReader, gendered } from '#/library/user/gendered';
import { rememberInviteVisit } from '#/library/user/inviteVisit';
import { useReaderGender } from '#/library/user/useReaderGender';
import { FindInviteStep } from './FindInviteStep';
import type { JoinedClinic } from './inviteRows';
import { OpenJoinedClinic } from './OpenJoinedClinic';

type Props = {
  /** The providers that every signed-in screen needs. */
  SignedIn: ComponentType<{ children: ReactNode }>;
};

/** The page that an invitation's link opens, also for people without an account. */
export function InvitePage({ SignedIn }: Props) {
  const [session, { isFetching }] = useSupabaseSession();
  const isLeaving = useValue(explicitSignOut$);
  const { top } = useSafeAreaInsets();
  // Both cases have to wait before the session is judged: while it is being fetched, a signed-in
  // user could otherwise be shown the landing, which asks them to create an account.
  if (isFetching || isLeaving) return null;
  // Without its second factor, a session must open nothing.
  if (session && needsMfaVerification(session)) return <Redirect href="/auth/sign-in" />;
  return (
    <View className="flex-1 bg-background-0" style={{ paddingTop: top }}>
      <AuthFrame>
        <AuthScrollView>
          <AppTRPCProvider>{session ? <SignedInInvitePage SignedIn={SignedIn} /> : <InviteLanding />}</AppTRPCProvider>
        </AuthScrollView>
      </AuthFrame>
    </View>
  );
}

/**
 * Needs a session, expired or not. How an expiry is shown depends on when it happened, before or
 * after this component was mounted.
 */
function SignedInInvitePage({ SignedIn }: Props) {
  const isExpired = useValue(sessionExpired$);
  // useState keeps only the value of the first render. Expired from the start, the notice replaces
  // everything and the SignedIn providers are not mounted. Expired later, wasExpired is false, so
  // the providers stay mounted with a compact notice on top, and the clinics joined so far are not
  // lost from state.
  const [wasExpired] = useState(isExpired);
  if (isExpired && wasExpired) return <InviteSessionExpired />;
  return (
    <SignedIn>
      {isExpired && <InviteSessionExpired compact />}
      <InviteForSignedInUser />
    </SignedIn>
  );
}

/**
 * Opened straight from a link, the page has no history to go back to, so it leaves for the start
 * page instead.
 */
const leaveInvitePage = () => (router.canGoBack() ? router.back() : leaveTo('/'));

/**
 * Only the part of the navigation object that is used here; reset replaces the whole stack of
 * routes.
 */
type Navigation = { reset: (state: { routes: { name: string }[] }) => void };

function InviteForSignedInUser() {
  const gender = useReaderGender();
  // Empty until an invitation or a code has led to a clinic. Until then the outcome below is false
  // instead of an element.
  const [joined, setJoined] = useState<readonly JoinedClinic[]>([]);
  const navigation = useNavigation<Navigation>();
  // In place of all pages beneath this one, which belong to the clinic that was open before: its calendar would stay,
  // and open a second form for each new appointment.
  const openClinic = () => navigation.reset({ routes: [{ name: '(signed-in)' }] });
  return (
    <AuthPage title="دعوة إلى عيادة" onBack={leaveInvitePage}>
      <View className="gap-4">
        <FindInviteStep
          gender={gender}
          onJoined={setJoined}
          outcome={joined.length > 0 && <OpenJoinedClinic clinics={joined} gender={gender} onOpened={openClinic} />}
        />
      </View>
    </AuthPage>
  );
}

/**
 * The same text twice, addressed to a man and then to a woman; forReader picks one when the notice
 * is rendered.
 */
const EXPIRED = gendered(
  'سجّل الدخول مجددًا لعرض دعواتك والرد عليها. لن تفقد أي بيانات محفوظة على هذا الجهاز.',
  'سجّلي الدخول مجددًا لعرض دعواتك والرد عليها. لن تفقدي أي بيانات محفوظة على هذا الجهاز.',
);

/** The ended session stays: who can't sign in without a network still gets into their clinic by it. */
const signInAgain = () => {
  // The visit is noted before the page is left, just as the landing's sign-in button does it.
  rememberInviteVisit();
  leaveTo('/auth/sign-in');
};

/**
 * The full notice stands in for the whole page, so it brings its own back button. The compact one
 * sits above InviteForSignedInUser, whose AuthPage has a way back already.
 */
function InviteSessionExpired({ compact = false }: { compact?: boolean }) {
  const gender = useReaderGender();
  return (
    <NonIdealState
      testID="invite-session-expired"
      variant={compact ? 'compact' : 'default'}
      direction={compact ? 'horizontal' : 'vertical'}
      className={compact ? 'pb-4' : 'p-4'}
      icon={stateIcon(CloudOff)}
      title="انتهت صلاحية الجلسة"
      subtitle={forReader(EXPIRED, gender)}
      action={{ label: 'تسجيل الدخول', testID: 'invite-session-expired-sign-in', onPress: signInAgain }}
      secondaryAction={
        compact
          ? undefined
          : { label: 'رجوع', variant: 'outline', testID: 'invite-session-expired-back', onPress: leaveInvitePage }
      }
    />
  );
}

/**
 * For visitors without a session. It looks up no invitation and takes no code, as both come after
 * signing in.
 */
const InviteLanding = () => (
  <View className="w-full max-w-[440px] gap-3">
    <Logo />
    <Text role="heading" aria-level={1} className="mt-6 text-center font-semibold text-xl">
      لقد تمت دعوتك إلى عيادة
    </Text>
    <Text className="mb-6 text-center text-typography-600">
      أنشئ حسابًا للانضمام. إذا كانت الدعوة مُرسَلة إلى بريدك الإلكتروني أو رقم هاتفك، فستجدها بانتظارك مباشرة بعد تسجيل
      الدخول. وإذا أُعطيت رمز دعوة، فيمكنك إدخاله بعد إنشاء الحساب.
    </Text>
    <Button size="lg" testID="invite-landing-sign-up" onPress={() => router.push('/auth/sign-up')}>
      <ButtonText>إنشاء حساب</ButtonText>
    </Button>
    <Button
      size="lg"
      variant="outline"
      testID="invite-landing-sign-in"
      onPress={() => {
        rememberInviteVisit();
        // A push keeps this landing beneath the sign-in page, so going back returns to it.
        router.push('/auth/sign-in');
      }}
    >
      <ButtonText>لدي حساب بالفعل</ButtonText>
    </Button>
  </View>
);
