/*
 * Polls the public alerts every minute while the device is online and shows a strip for each one
 * not yet dismissed. Answers and dismissals are kept apart, so a refetch doesn't bring back a
 * strip that was closed.
 */
import { useValue } from '@legendapp/state/react';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { View } from 'react-native';
import { AlertStrip } from '#/components/AlertStrip';
import { trpc } from '#/library/api/trpc';
import { isTrulyOffline$ } from '#/library/session/offline';

const LOCALE = 'ar_SY';
const FRESH_MS = 60_000;

/** The operators' alerts for people who aren't signed in yet. */
export function SignInAlertsBanner() {
  const isOffline = useValue(isTrulyOffline$);
  // Held in component state only: a new mount shows dismissed alerts again.
  const [dismissed, setDismissed] = useState<readonly string[]>([]);
  const { data = [] } = useQuery({
    queryKey: ['public-alerts', LOCALE],
    queryFn: () => trpc.publicAlerts.list.query({ locale: LOCALE }),
    staleTime: FRESH_MS,
    refetchInterval: FRESH_MS,
    enabled: !isOffline,
  });
  // Without an answer data is an empty list, so loading and failure render nothing.
  const visible = data.filter(({ id }) => !dismissed.includes(id));
  if (visible.length === 0) return null;
  return (
    <View>
      {visible.map(({ id, level, message, dismissibility }) => (
        <AlertStrip
          key={id}
          level={level}
          message={message}
          testID={`signin-alert-${id}`}
          dismissTestID={`signin-alert-dismiss-${id}`}
          onDismiss={dismissibility === 'dismissable' ? () => setDismissed((all) => [...all, id]) : undefined}
        />
      ))}
    </View>
  );
}
