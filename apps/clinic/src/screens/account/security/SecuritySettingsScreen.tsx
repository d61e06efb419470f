/*
 * Loads the security data once for the page and hands it to the sections, which all share one
 * `reload`. The sections open dialogs by setting a name in shared state, so at most one is open at
 * a time. Changes flow back by fetching the data again.
 */
import ShieldCheck from 'lucide-react-native/icons/shield-check';
import { useState } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { NonIdealState } from '#/components/NonIdealState';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { explainAuthError } from '#/library/session/explainAuthError';
import { FactorSection } from './FactorSection';
import { IdentitySection } from './IdentitySection';
import { PasskeySection } from './PasskeySection';
import { SecurityDialog, type SecurityDialogName } from './SecurityDialog';
import { SignInSection } from './SignInSection';
import { type SecuritySettingsData, useSecurityData } from './securityData';

/** The account's ways to sign in, second factors, passkeys and linked accounts. */
export function SecuritySettingsScreen() {
  const { data, error, isFetching, refetch } = useSecurityData();
  // `data` is checked first, so sections that have data stay on the screen during a reload. The
  // failure view needs an error with no fetch running; pressing retry therefore brings back the
  // spinner.
  return (
    <SettingsPage title="الأمان" banner={{ icon: ShieldCheck, text: 'تسجيل الدخول وحماية الحساب' }} className="pb-10">
      {data ? (
        <Sections data={data} reload={refetch} />
      ) : (
        <View className="flex-1 items-center justify-center px-6">
          {error && !isFetching ? (
            <NonIdealState
              title="تعذّر تحميل إعدادات الأمان"
              subtitle={explainAuthError(error)}
              action={{ label: 'إعادة المحاولة', onPress: () => refetch() }}
            />
          ) : (
            <Spinner size="large" />
          )}
        </View>
      )}
    </SettingsPage>
  );
}

function Sections({ data, reload }: { data: SecuritySettingsData; reload: () => void }) {
  const [dialog, setDialog] = useState<SecurityDialogName | null>(null);
  // Also reloads after a dialog that was closed early, which may have changed something.
  const close = () => {
    // Clearing the name first closes the dialog at once, without waiting for the new data.
    setDialog(null);
    reload();
  };
  // `onSuccess` reloads but doesn't close, because a dialog may go on to a further step after a
  // change. The dialog has to call `onClose` itself when it is done.
  return (
    <ThemedSuspenseAndErrorBoundary>
      <SignInSection data={data} onOpen={setDialog} reload={reload} />
      <FactorSection factors={data.factors} reload={reload} onOpen={setDialog} />
      <PasskeySection passkeys={data.passkeys} reload={reload} onOpen={setDialog} />
      <IdentitySection data={data} reload={reload} />
      <SecurityDialog name={dialog} data={data} onClose={close} onSuccess={reload} />
    </ThemedSuspenseAndErrorBoundary>
  );
}
