/*
 * Shows a row for Google and one for Apple, with a button that links or unlinks depending on
 * whether the account's identities include that provider. Linking may finish within `startOAuth`,
 * or the page may be left and loaded again, in which case the `link` parameter of the return path
 * says which provider was tried. Both paths turn a failure into an alert through the same
 * function. The linked state itself comes from the props, so a successful link calls `reload`.
 */
import { isAuthError } from '@supabase/auth-js';
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { Button, ButtonText } from '#/components/Button';
import { IconTile } from '#/components/IconTile';
import { AppleIcon } from '#/components/icons/AppleIcon';
import { GoogleIcon } from '#/components/icons/GoogleIcon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SectionHeader } from '#/components/SectionHeader';
import { createLogger } from '#/library/logging/createLogger';
import { takeLaunchFailure } from '#/library/session/deepLinkAuth';
import { explainAuthError } from '#/library/session/explainAuthError';
import { type Provider, startOAuth } from '#/library/session/startOAuth';
import { useTracking } from '#/library/tracking/useTracking';
import type { SecuritySettingsData } from './securityData';
import { useUnlinkIdentity } from './useUnlinkIdentity';

/**
 * `as const` keeps the provider names as literal types. The same strings are matched against the
 * `link` parameter and against `identity.provider`.
 */
const PROVIDERS = [
  { provider: 'google', name: 'Google', icon: GoogleIcon },
  { provider: 'apple', name: 'Apple', icon: AppleIcon },
] as const;

const BELONGS_ELSEWHERE = ['identity_already_exists', 'email_conflict_identity_not_deletable'];
const OK = [{ text: 'حسنًا' }];
const logger = createLogger('SecuritySettings');

type Props = { data: SecuritySettingsData; reload: () => void };

/**
 * Returns the title and the message as a pair, which the callers spread into the first two
 * arguments of `alert`.
 */
const explainLinkFailure = (error: unknown, name: string): [title: string, message: string] => {
  // An error counts as a mismatch if its message contains "email" or if it is an auth error with a
  // listed code. For example, `identity_already_exists` gives the text about another user,
  // whatever the message says.
  const isElsewhere =
    error instanceof Error &&
    (error.message.includes('email') || (isAuthError(error) && BELONGS_ELSEWHERE.includes(error.code ?? '')));
  if (!isElsewhere) return ['خطأ', explainAuthError(error)];
  return [
    'تعذر ربط الحساب',
    `البريد الإلكتروني لحساب ${name} لا يتطابق مع بريدك الإلكتروني المسجل، أو أن هذا الحساب مرتبط بمستخدم آخر.`,
  ];
};

/** Shows why linking failed. In browsers the provider's page replaces this one, which learns of it when it reloads. */
const useFailureOnReturn = () => {
  const alert = useAlert();
  const { link } = useLocalSearchParams<{ link?: string }>();
  // An absent or unknown `link` value finds no provider, and the effect below then does nothing.
  const name = PROVIDERS.find(({ provider }) => provider === link)?.name;
  useEffect(() => {
    if (!name) return;
    void takeLaunchFailure().then((failure) => {
      if (failure) alert(...explainLinkFailure(failure, name), OK);
    });
  }, [alert, name]);
};

/** The Google and Apple accounts with which the user can sign in. */
export function IdentitySection({ data: { identities }, reload }: Props) {
  const alert = useAlert();
  const { trackEvent } = useTracking();
  const [busy, setBusy] = useState<string | null>(null);
  const unlink = useUnlinkIdentity(reload);
  useFailureOnReturn();

  const link = async (provider: Provider, name: string) => {
    try {
      // The return path carries the provider, for example `/settings/security?link=google`, which
      // `useFailureOnReturn` reads when the page loads again.
      const outcome = await startOAuth({ provider, intent: 'link', returnPath: `/settings/security?link=${provider}` });
      if (outcome === 'cancelled') return;
      trackEvent('security:identity_link_started', { provider });
      // An outcome that is neither cancelled nor signed in counts as started only. Nothing has
      // been confirmed as linked at that point, so there is no second event and no reload.
      if (outcome !== 'signed_in') return;
      trackEvent('security:identity_linked', { provider });
      reload();
    } catch (error) {
      logger.error(`Failed to link ${name} identity`, error);
      alert(...explainLinkFailure(error, name), OK);
    }
  };

  // Takes a promise that is already running and marks its row as loading until it settles. The
  // action has to handle its own failures, because `busy` is cleared only after it resolves;
  // `link` does this with its `catch`.
  const run = async (name: string, action: Promise<void>) => {
    setBusy(name);
    await action;
    setBusy(null);
  };

  return (
    <>
      <SectionHeader title="الحسابات المرتبطة" />
      {PROVIDERS.map(({ provider, name, icon }) => {
        // Whether an identity is found decides the subtitle, the test ID, the label and the action
        // of the row together.
        const identity = identities.find((linked) => linked.provider === provider);
        return (
          <ListDetailItem
            key={provider}
            media={<IconTile icon={icon} tone="neutral" />}
            main={name}
            sub={identity ? 'مرتبط بحسابك' : undefined}
            actions={
              <Button
                size="sm"
                variant="outline"
                action="secondary"
                isLoading={busy === name}
                testID={`${identity ? 'unlink' : 'link'}-${provider}`}
                onPress={() => run(name, identity ? unlink(identity, name) : link(provider, name))}
              >
                <ButtonText>{identity ? 'إلغاء الربط' : 'ربط'}</ButtonText>
              </Button>
            }
          />
        );
      })}
    </>
  );
}
