import { focusManager, type Query } from '@tanstack/react-query';
import { TRPCClientError } from '@trpc/client';
import { trpc } from '../api/trpc';
import { queryClient } from './queryClient';

const PAUSE_MS = 5000;

const isUnanswered = (error: unknown) => error instanceof TRPCClientError && !error.data;
const openQuestions = { type: 'active', predicate: ({ state }: Query) => isUnanswered(state.error) } as const;

const isServerThere = () =>
  trpc.publicAlerts.list.query({ locale: 'ar_SY' }).then(
    () => true,
    (error) => !isUnanswered(error),
  );

let isWaiting = false;

/** The screens keep their failure meanwhile: each attempt of their own would show them waiting once more. */
const waitForServer = async () => {
  if (isWaiting) return;
  isWaiting = true;
  do await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  while (
    queryClient.getQueryCache().findAll(openQuestions).length > 0 &&
    !(focusManager.isFocused() && (await isServerThere()))
  );
  isWaiting = false;
  await queryClient.refetchQueries(openQuestions);
};

/**
 * The device can tell when its network returns, but not when a server does: what a screen could not learn is asked
 * again then. Called once, at start.
 */
export const askWhenServerIsBack = () =>
  queryClient.getQueryCache().subscribe(({ type, query }) => {
    if ((type === 'updated' || type === 'observerAdded') && isUnanswered(query.state.error)) void waitForServer();
  });
