/** An invitation that the server found for the user's own address or number. */
export type MatchedRow = {
  kind: 'matched';
  id: string;
  organizationId: string;
  organizationName: string;
  roles: readonly string[];
  inviterName?: string | null;
};
/** A typed code. It names no clinic until it is redeemed. */
export type CodeRow = { kind: 'code'; id: string };
export type InviteRow = MatchedRow | CodeRow;

export type InviteChoice = 'accept' | 'reject';
/** The choices by the rows' ids. A row without a choice is undecided. */
export type InviteIntentions = ReadonlyMap<string, InviteChoice>;

export type InviteResult =
  | { status: 'joined'; organizationId: string; name: string }
  | { status: 'declined' }
  /** The clinic was joined through another row. */
  | { status: 'superseded'; organizationId: string }
  | { status: 'failed'; message: string };
export type InviteRowResult = ReadonlyMap<string, InviteResult>;
export type JoinedClinic = { id: string; name: string };
export type GroupedInviteRow = { row: InviteRow; groupSize: number; firstOfGroup: boolean };

const isMatched = (row: InviteRow): row is MatchedRow => row.kind === 'matched';

export const without = <Value>(map: ReadonlyMap<string, Value>, isDropped: (id: string, value: Value) => boolean) =>
  new Map([...map].filter(([id, value]) => !isDropped(id, value)));

/** Sets a choice, or withdraws it if it was set already. */
export const toggleIntention = (intentions: InviteIntentions, rowId: string, choice: InviteChoice): InviteIntentions =>
  intentions.get(rowId) === choice ? without(intentions, (id) => id === rowId) : new Map(intentions).set(rowId, choice);

/** Sets a choice. Accepting one invitation of a clinic withdraws the acceptance of its others. */
export const chooseIntention = (
  rows: readonly InviteRow[],
  intentions: InviteIntentions,
  rowId: string,
  choice: InviteChoice,
): InviteIntentions => {
  const chosen = toggleIntention(intentions, rowId, choice);
  const row = rows.find(({ id }) => id === rowId);
  if (!row || !isMatched(row) || chosen.get(rowId) !== 'accept') return chosen;
  const others = rows.filter(
    (other) => isMatched(other) && other.organizationId === row.organizationId && other !== row,
  );
  return without(chosen, (id, intention) => intention === 'accept' && others.some((other) => other.id === id));
};

export const acceptedRows = (rows: readonly InviteRow[], intentions: InviteIntentions) =>
  rows.filter(({ id }) => intentions.get(id) === 'accept');
export const rejectedMatches = (rows: readonly InviteRow[], intentions: InviteIntentions) =>
  rows.filter(isMatched).filter(({ id }) => intentions.get(id) === 'reject');

const DIRECTION_MARK = '[\\u2066-\\u2069]?';
const codeLabel = new RegExp(`^${DIRECTION_MARK}[0-9]{8}${DIRECTION_MARK}$`);
export const isCodeLabel = (text: string) => codeLabel.test(text);

/** The joined clinics, each once. One whose name isn't known yet is called by its typed code. */
export const joinedClinics = (results: InviteRowResult): JoinedClinic[] => {
  const clinics = new Map<string, string>();
  for (const result of results.values()) {
    if (result.status !== 'joined') continue;
    const known = clinics.get(result.organizationId);
    if (known === undefined || (isCodeLabel(known) && !isCodeLabel(result.name))) {
      clinics.set(result.organizationId, result.name);
    }
  }
  return [...clinics].map(([id, name]) => ({ id, name }));
};

export const alreadyJoinedVia = (row: InviteRow, results: InviteRowResult): InviteResult | undefined =>
  isMatched(row) && joinedClinics(results).some(({ id }) => id === row.organizationId)
    ? { status: 'superseded', organizationId: row.organizationId }
    : undefined;

export const isAnswered = (result: InviteResult | undefined) => result !== undefined && result.status !== 'failed';

/** Marks the unanswered invitations of a clinic as superseded once it was joined. */
export const settleSameClinicRows = (rows: readonly InviteRow[], results: InviteRowResult): InviteRowResult => {
  const superseded = rows.flatMap((row) => {
    const result = isAnswered(results.get(row.id)) ? undefined : alreadyJoinedVia(row, results);
    return result ? [[row.id, result] as const] : [];
  });
  return superseded.length > 0 ? new Map([...results, ...superseded]) : results;
};

type CodeName = { organizationId: string; label: string; serverName?: string | null };

export const nameForJoinedCode = (rows: readonly InviteRow[], { organizationId, label, serverName }: CodeName) =>
  serverName?.trim() ||
  rows.filter(isMatched).find((row) => row.organizationId === organizationId)?.organizationName ||
  label;

/** Keeps answered rows visible, although the server no longer lists them. */
export const keepAnsweredRows = (
  kept: readonly MatchedRow[],
  rows: readonly InviteRow[],
  results: InviteRowResult,
): readonly MatchedRow[] => {
  const answered = rows
    .filter(isMatched)
    .filter(({ id }) => isAnswered(results.get(id)) && !kept.some((row) => row.id === id));
  return answered.length > 0 ? [...kept, ...answered] : kept;
};

export const releaseDeclinedRows = (kept: readonly MatchedRow[], results: InviteRowResult) =>
  kept.filter(({ id }) => results.get(id)?.status !== 'declined');

export const visibleInviteRows = (
  listed: readonly MatchedRow[],
  kept: readonly MatchedRow[],
  codes: readonly CodeRow[],
): InviteRow[] => [...listed, ...kept.filter(({ id }) => !listed.some((row) => row.id === id)), ...codes];

/** The invitations of a clinic stand together, typed codes at the end. */
export const groupRowsByClinic = (rows: readonly InviteRow[]): GroupedInviteRow[] => {
  const clinics = new Map<string, MatchedRow[]>();
  for (const row of rows.filter(isMatched)) {
    clinics.set(row.organizationId, [...(clinics.get(row.organizationId) ?? []), row]);
  }
  const matched = [...clinics.values()].flatMap((group) =>
    group.map((row, index) => ({ row, groupSize: group.length, firstOfGroup: index === 0 })),
  );
  const codes = rows.filter((row) => !isMatched(row)).map((row) => ({ row, groupSize: 1, firstOfGroup: true }));
  return [...matched, ...codes];
};
