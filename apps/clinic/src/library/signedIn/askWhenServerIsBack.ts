import { focusManager, type Query } from '@tanstack/react-query';
import { pause } from '#/utils/pause';
import { isUnanswered } from '../api/isUnanswered';
import { trpc } from '../api/trpc';
import { queryClient } from './queryClient';

const PAUSE_MS = 5000;

const openQuestions = { type: 'active', predicate: ({ state }: Query) => isUnanswered(state.error) } as const;

const isServerThere = () =>
  trpc.publicAlerts.list.query({ locale: 'ar_SY' }).then(
    () => true,
    (error) => !isUnanswered(error),
  );

let isWaiting = false;

/**
 * Polls the server with one small request, then repeats all failed queries. If each of them retried by itself, its
 * screen would flicker between its error and its loading state.
 */
const waitForServer = async () => {
  if (isWaiting) return;
  isWaiting = true;
  do await pause(PAUSE_MS);
  while (
    queryClient.getQueryCache().findAll(openQuestions).length > 0 &&
    !(focusManager.isFocused() && (await isServerThere()))
  );
  isWaiting = false;
  await queryClient.refetchQueries(openQuestions);
};

/**
 * Repeats failed queries once the server can be reached again: a device notices by itself only that its network is
 * back. Called once, at start.
 */
export const askWhenServerIsBack = () =>
  queryClient.getQueryCache().subscribe(({ type, query }) => {
    if ((type === 'updated' || type === 'observerAdded') && isUnanswered(query.state.error)) void waitForServer();
  });
