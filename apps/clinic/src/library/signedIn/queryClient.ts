import { observe } from '@legendapp/state';
import { focusManager, keepPreviousData, onlineManager, QueryClient, skipToken } from '@tanstack/react-query';
import { appState } from '#/device/appState';
import { refusalCode } from '../api/refusalCode';
import { isTrulyOffline$ } from '../session/offline';
import { userId$ } from '../session/state';

type QueryOptions = { enabled?: unknown; queryFn?: unknown; placeholderData?: unknown };

const SERVER_ANSWER_STALE_AFTER_MS = 300_000;
const MAX_RETRIES = 3;
/** Refusals that a retry would get again. Where a second factor is missing, it would also ask for that once more. */
const FINAL_REFUSALS = ['BAD_REQUEST', 'FORBIDDEN', 'NOT_FOUND', 'PRECONDITION_REQUIRED'];
const isFinal = (error: unknown) => FINAL_REFUSALS.includes(refusalCode(error) ?? '');

/** The one cache of server answers. */
export const queryClient = new QueryClient({
  defaultOptions: {
    queries: {
      staleTime: SERVER_ANSWER_STALE_AFTER_MS,
      retry: (failures, error) => !isFinal(error) && failures < MAX_RETRIES,
      refetchOnWindowFocus: true,
    },
  },
});

// The operators' console always asks anew and shows its last answer meanwhile. A query that is switched off must
// not: it would go on showing the answer to another question.
const completeOptions = queryClient.defaultQueryOptions.bind(queryClient) as (options: object) => QueryOptions;
queryClient.defaultQueryOptions = ((options: object) => {
  const complete = completeOptions(options);
  const isOff = complete.enabled === false || complete.queryFn === skipToken;
  return isOff ? { ...complete, placeholderData: undefined } : complete;
}) as typeof queryClient.defaultQueryOptions;
for (const family of ['platform', 'superadmin']) {
  queryClient.setQueryDefaults([family], { staleTime: 0, placeholderData: keepPreviousData as never });
}

onlineManager.setEventListener((setOnline) => observe(() => setOnline(!isTrulyOffline$.get())));
focusManager.setEventListener((setFocused) => appState.subscribe((state) => setFocused(state === 'active')));

// Query keys do not contain the user, so the cache is cleared when the user changes.
let lastUserId = userId$.peek();
userId$.onChange(({ value }) => {
  if (value && lastUserId && value !== lastUserId) queryClient.clear();
  if (value) lastUserId = value;
});
