import { randomUUID } from 'node:crypto';
import type { StoredRow } from '@quorvelane/domain/tables';
import { RefusalCode } from '@quorvelane/domain/upload';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft } from './draft.ts';
import { timeAdded } from './judgeRow.ts';
import { mergeQuestionnaires } from './mergeQuestionnaires.ts';
import { Refusal } from './Refusal.ts';
import type { Uploader } from './uploader.ts';

const TABLE = 'form_template_versions';
type Version = StoredRow<typeof TABLE>;
type Questionnaire = Record<string, unknown>;

const parse = ({ questionnaire_json }: Version): Questionnaire | undefined => {
  try {
    const questionnaire = JSON.parse(questionnaire_json ?? '');
    return questionnaire instanceof Object ? questionnaire : undefined;
  } catch {
    return undefined;
  }
};

const timeOf = ({ created_at }: Version): number => Date.parse(created_at ?? '') || 0;
const millisecondsAfter = (time: number, more: number) => new Date(time + more).toISOString();

const nameOf = ({ text, title, valueCoding }: Questionnaire): string =>
  String(text ?? title ?? (valueCoding as Questionnaire | undefined)?.display ?? '').trim();

/**
 * Saving a template adds a version with all its questions, and says from which version they were made (`derivedFrom`).
 * Where that is no longer the newest one, a colleague has saved meanwhile: both are merged into one more version, since
 * forms may have been filled in from either. Returns what to tell a sender of what both have changed.
 */
export const mergeTemplates = (draft: Draft, uploader: Uploader): Refusal[] =>
  [...draft.drafted].flatMap(({ table, id, before, after, change }) => {
    if (table !== TABLE || before || !after?.form_template_id) return [];
    const sent = after as Version;
    const [versionId] = [parse(sent)?.derivedFrom].flat();
    const others = draft.findStored(TABLE, { form_template_id: sent.form_template_id });
    const opened = others.find((version) => version.id === versionId);
    const newest = others.toSorted((a, b) => timeOf(b) - timeOf(a) || (a.id < b.id ? 1 : -1))[0];
    if (!opened || !newest || newest.id === opened.id) return [];

    // The merged version must be the newest one, but no later than now.
    const savedAt = Math.min(Date.parse(timeAdded(uploader, sent.created_at)), Date.parse(uploader.arrivedAt) - 1);
    const [later, earlier] = savedAt < timeOf(newest) ? [newest, sent] : [sent, newest];
    const [was, mine, theirs] = [opened, later, earlier].map(parse);
    if (!was || !mine || !theirs) return [];
    const { derivedFrom: _, ...known } = was;
    const { merged, conflicts } = mergeQuestionnaires({
      before: known,
      mine: { ...mine, derivedFrom: undefined },
      theirs: { ...theirs, derivedFrom: undefined },
    });
    const version: Version = {
      ...sent,
      id: randomUUID(),
      questionnaire_json: JSON.stringify({ ...merged, derivedFrom: [later.id, earlier.id] }),
      created_at: millisecondsAfter(Math.max(savedAt, timeOf(newest)), 1),
    };
    draft.put(TABLE, id, { ...sent, created_at: millisecondsAfter(savedAt, 0) } as AnyRow, change);
    draft.put(TABLE, version.id, version as AnyRow, change);
    if (conflicts.length === 0) return [];
    const named = conflicts.map(({ kept, lost }) =>
      nameOf(kept) === nameOf(lost) ? `«${nameOf(kept)}»` : `«${nameOf(kept)}» بدلًا من «${nameOf(lost)}»`,
    );
    const reason = `عُدّل النموذج «${merged.title}» على جهاز آخر في هذه الأثناء، فجُمع التعديلان. وما تغيّر في كليهما بقي كما حُفظ آخر مرة: ${named.join('، ')}.`;
    return [new Refusal(RefusalCode.Replaced, reason, change)];
  });
