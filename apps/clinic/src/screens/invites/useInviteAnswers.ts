/*
 * Holds the state behind answering invitations: fetched invitations become rows, are merged with
 * rows kept from earlier sends and with typed codes, and are given out grouped by clinic.
 * Intentions and results are maps keyed by row id, and a typed code is its own id. Adding a code
 * or choosing changes local state alone. Sending hands rows, intentions and results to
 * answerInvites and stores what comes back as the new state.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useLocale } from '../../library/locale/LocaleProvider';
import { useTRPC } from '../../library/signedIn/useTRPC';
import { answerInvites } from './answerInvites';
import {
  type CodeRow,
  chooseIntention,
  groupRowsByClinic,
  type InviteChoice,
  type InviteIntentions,
  type InviteRow,
  type InviteRowResult,
  joinedClinics,
  keepAnsweredRows,
  type MatchedRow,
  releaseDeclinedRows,
  visibleInviteRows,
  without,
} from './inviteRows';
import { useJoinOrganization } from './useJoinOrganization';

const NO_INTENTIONS: InviteIntentions = new Map();
const NO_RESULTS: InviteRowResult = new Map();

/** The user's invitations and typed codes, with what was chosen for each and what came of it. */
export const useInviteAnswers = () => {
  const { locale } = useLocale();
  const calls = useJoinOrganization();
  // Fetches again on each mount, even while cached data still counts as fresh.
  const list = useQuery(useTRPC().invite.listForMe.queryOptions(undefined, { refetchOnMount: 'always' }));
  const [codes, setCodes] = useState<readonly CodeRow[]>([]);
  const [kept, setKept] = useState<readonly MatchedRow[]>([]);
  const [intentions, setIntentions] = useState(NO_INTENTIONS);
  const [results, setResults] = useState(NO_RESULTS);
  const [isBusy, setIsBusy] = useState(false);

  const listed = useMemo(
    () =>
      (list.data ?? []).map(
        (invite): MatchedRow => ({
          kind: 'matched',
          id: invite.id,
          organizationId: invite.organization_id ?? '',
          organizationName: invite.organization_name ?? 'عيادة',
          roles: invite.roles,
          inviterName: invite.inviter_name,
        }),
      ),
    [list.data],
  );
  const rows = visibleInviteRows(listed, kept, codes);

  return {
    rows: groupRowsByClinic(rows),
    intentions,
    results,
    isBusy,
    list,

    /** Whoever types a code wants to join. */
    addCode: (code: string) => {
      // A code typed twice keeps one row, but its old result is dropped and it is set to be
      // accepted again.
      if (!codes.some(({ id }) => id === code)) setCodes([...codes, { kind: 'code', id: code }]);
      setResults(without(results, (id) => id === code));
      setIntentions(new Map(intentions).set(code, 'accept'));
    },

    choose: (row: InviteRow, choice: InviteChoice) => {
      // A new choice clears a failed result; a result with another status stays.
      setResults(results.get(row.id)?.status === 'failed' ? without(results, (id) => id === row.id) : results);
      // Rejecting a typed code just takes its row and intention away, so nothing is sent for it.
      if (row.kind === 'code' && choice === 'reject') {
        setCodes(codes.filter(({ id }) => id !== row.id));
        setIntentions(without(intentions, (id) => id === row.id));
      } else setIntentions(chooseIntention(rows, intentions, row.id, choice));
    },

    /** Sends the choices. Gives the clinics that were joined, or none while something failed. */
    send: async () => {
      setIsBusy(true);
      try {
        const run = await answerInvites({ rows, intentions, results }, calls, locale);
        const clinics = joinedClinics(run.results);
        const answered = keepAnsweredRows(kept, rows, run.results);
        // True when nothing failed and no clinic was joined, as after refusals alone; the
        // intentions are then emptied for a fresh start.
        const isOver = !run.hasFailures && clinics.length === 0;
        setResults(run.results);
        setKept(isOver ? releaseDeclinedRows(answered, run.results) : answered);
        setIntentions(isOver ? NO_INTENTIONS : run.intentions);
        // Awaited inside the try, so the hook stays busy until the new list has arrived.
        if (isOver) await list.refetch();
        return run.hasFailures ? [] : clinics;
      } finally {
        setIsBusy(false);
      }
    },
  };
};
