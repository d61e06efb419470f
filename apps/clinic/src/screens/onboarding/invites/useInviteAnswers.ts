/*
 * Joins three sources of rows, the fetched invitations, rows kept from an earlier send and typed
 * codes, and holds a choice and a result for each by row id. `choose` edits those maps; `send`
 * hands them to `answerInvites` with the server calls, then stores the results and intentions that
 * come back. Both read the state of the render that made them, so a caller must use the functions
 * of the latest render.
 */
import { useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useTRPC } from '#/library/signedIn/useTRPC';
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

  /** Adds a typed code as accepted, and drops earlier codes that are neither chosen nor redeemed. */
  const addCode = (code: string) => {
    // A code typed again leaves its old place and goes to the end, so its id occurs once. With A
    // chosen, and B failed and no longer chosen, typing C leaves A and C.
    const others = codes.filter(
      ({ id }) => id !== code && (intentions.has(id) || results.get(id)?.status === 'joined'),
    );
    const allCodes = [...others, { kind: 'code' as const, id: code }];
    // Setting state doesn't change the values of this render, so the new ones are built here and
    // returned for `send` to use at once.
    const choices = {
      rows: visibleInviteRows(listed, kept, allCodes),
      intentions: new Map(intentions).set(code, 'accept' as const),
      results: without(results, (id) => id === code),
    };
    setCodes(allCodes);
    setIntentions(choices.intentions);
    setResults(choices.results);
    return choices;
  };

  return {
    rows: groupRowsByClinic(rows),
    intentions,
    results,
    isBusy,
    list,

    choose: (row: InviteRow, choice: InviteChoice) => {
      // A new choice clears an earlier failure of the same row; a result of another status stays.
      setResults(results.get(row.id)?.status === 'failed' ? without(results, (id) => id === row.id) : results);
      // Rejecting a typed code makes no server call: its row and its choice just disappear.
      if (row.kind === 'code' && choice === 'reject') {
        setCodes(codes.filter(({ id }) => id !== row.id));
        setIntentions(without(intentions, (id) => id === row.id));
      } else setIntentions(chooseIntention(rows, intentions, row.id, choice));
    },

    /**
     * Sends the choices, and the typed code as an acceptance. Resolves to the clinics that were joined, or to none if
     * something failed.
     */
    send: async (typedCode: string | null) => {
      setIsBusy(true);
      try {
        const choices = typedCode ? addCode(typedCode) : { rows, intentions, results };
        const run = await answerInvites(choices, calls, locale);
        const clinics = joinedClinics(run.results);
        const answered = keepAnsweredRows(kept, choices.rows, run.results);
        // True when nothing failed and no clinic was joined, as when everything was declined. The
        // choices are then cleared, and the list is fetched anew while `isBusy` still holds.
        const isOver = !run.hasFailures && clinics.length === 0;
        setResults(run.results);
        setKept(isOver ? releaseDeclinedRows(answered, run.results) : answered);
        setIntentions(isOver ? NO_INTENTIONS : run.intentions);
        if (isOver) await list.refetch();
        // One failure is enough for an empty answer, even if some clinics were joined; those are
        // still recorded in `results`.
        return run.hasFailures ? [] : clinics;
      } finally {
        setIsBusy(false);
      }
    },
  };
};
