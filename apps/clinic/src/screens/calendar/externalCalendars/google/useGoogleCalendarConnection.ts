/*
 * Reads whether the user's Google calendars are linked, and starts or ends that link. Callers
 * share one status query under one key, and it is invalidated once the user is back from the
 * consent page, when connecting fails, and after a disconnect with either outcome. Consent itself
 * goes through openCalendarConsent. The status fetch that first confirms it shows the success
 * message, because in a browser the page that asked may be gone by then.
 */
import { useValue } from '@legendapp/state/react';
import { queryOptions, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { showToast } from '#/components/toast';
import { showAlert } from '#/device/alert';
import { trpc } from '#/library/api/trpc';
import { userMessageOf } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { isWorkingOffline$ } from '#/library/session/offline';
import { openCalendarConsent, takeConsent } from './calendarLink';

const logger = createLogger('GoogleCalendarConnection');

/**
 * A status younger than a minute is reused on mount. Invalidating the query marks it stale at
 * once, whatever its age.
 */
const STALE_AFTER_MS = 60_000;

const showResult = (id: string, tone: 'success' | 'error', text: string) => showToast({ id, tone, text, place: 'top' });

const statusQuery = queryOptions({
  queryKey: ['google-calendar-status'],
  // The message belongs to the fetch and not to a component, so several mounted callers don't
  // repeat it. takeConsent clears its flag on the first match; a status that is connected but
  // still needs consent shows nothing and leaves the flag set.
  queryFn: async () => {
    const status = await trpc.googleCalendar.status.query();
    // Only the server knows whether the user consented on Google's page.
    if (takeConsent(status)) showResult('google-calendar-connected', 'success', 'تم ربط تقويم Google بنجاح');
    return status;
  },
  staleTime: STALE_AFTER_MS,
});

/** The link to the user's Google calendars. Without `subscribed`, changes of its status don't render the caller. */
export const useGoogleCalendarConnection = ({ subscribed = true } = {}) => {
  const queries = useQueryClient();
  const isOffline = useValue(isWorkingOffline$);
  // Offline the query is disabled, but a status fetched before stays readable from the cache.
  const { data } = useQuery({ ...statusQuery, enabled: !isOffline, subscribed });
  const refetchStatus = () => queries.invalidateQueries({ queryKey: statusQuery.queryKey });

  const connecting = useMutation({
    mutationFn: openCalendarConsent,
    // Fails without a network, instead of waiting for one.
    networkMode: 'always',
    // False means that the consent page has replaced this one, so CalendarConsentReturn asks for
    // the status later. Returning the promise keeps isConnecting true until the refetch ends.
    onSuccess: (isBack) => (isBack ? refetchStatus() : undefined),
    onError: (error) => {
      logger.error('Failed to connect Google Calendar', error);
      const reason = userMessageOf(error) ?? 'تعذر الاتصال بالخادم، يرجى المحاولة مرة أخرى';
      showResult('google-calendar-connect-error', 'error', reason);
      return refetchStatus();
    },
  });

  const disconnecting = useMutation({
    mutationFn: () => trpc.googleCalendar.disconnect.mutate(),
    networkMode: 'always',
    onSuccess: () => showResult('google-calendar-disconnected', 'success', 'تم فصل تقويم Google بنجاح'),
    onError: (error) => {
      logger.error('Failed to disconnect Google Calendar', error);
      showResult('google-calendar-disconnect-error', 'error', 'تعذر فصل تقويم Google، يرجى المحاولة مرة أخرى');
    },
    onSettled: refetchStatus,
  });

  const requestDisconnect = () => {
    // Peeked at the moment of the press, so this sees the current state, not that of the last
    // render.
    if (isWorkingOffline$.peek()) {
      showAlert('يُرجى إعادة الاتصال بالإنترنت', 'يُرجى الاتصال بالإنترنت لفصل الارتباط بتقويم Google الخاص بك');
      return;
    }
    showAlert(
      'فصل ارتباط تقاويم Google الخاصّة بك',
      'سيتم حذف جميع تقاويم Google الخاصة بك من كورفيلان، بما في ذلك الأحداث المُزامنة من قبل. لن يؤثّر هذا الإجراء على إمكانية تسجيل الدخول إلى كورفيلان بحساب Google.',
      [
        { text: 'فصل الارتباط بتقويم Google', style: 'careful', onPress: () => disconnecting.mutate() },
        { text: 'إلغاء', style: 'cancel' },
      ],
    );
  };

  return {
    /** Null while the status is unknown. */
    isConnected: data?.connected ?? null,
    /** Whether Google demands the user's consent again. */
    needsReauth: data?.connected === true && data.needsReauth,
    googleAccountEmail: (data?.connected && data.googleAccountEmail) || null,
    isConnecting: connecting.isPending,
    connect: () => connecting.mutate(),
    requestDisconnect,
    refetchStatus,
  };
};

export type GoogleCalendarConnection = ReturnType<typeof useGoogleCalendarConnection>;
