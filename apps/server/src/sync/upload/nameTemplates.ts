import type { StoredRow } from '@quorvelane/domain/tables';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Draft } from './draft.ts';
import { timeAdded } from './judgeRow.ts';
import type { Uploader } from './uploader.ts';

type Version = StoredRow<'form_template_versions'>;

const titleOf = ({ questionnaire_json }: Version): unknown => JSON.parse(questionnaire_json ?? 'null')?.title;

/**
 * Saving a template writes its name, and adds a version with the questions. When two devices have done so, the later
 * save counts, whichever arrives first: the template gets the title of its newest version as its name.
 */
export const nameTemplates = (draft: Draft, uploader: Uploader): void => {
  for (const { table, after, change } of draft.drafted) {
    const id = table === 'form_template_versions' && after?.form_template_id;
    const template = id && draft.read('form_templates', String(id));
    if (!template) continue;
    const savedAt = (version: Version) =>
      `${draft.isNew(table, version.id) ? timeAdded(uploader, version.created_at) : version.created_at} ${version.id}`;
    const [newest] = draft
      .find('form_template_versions', { form_template_id: template.id })
      .sort((a, b) => (savedAt(a) < savedAt(b) ? 1 : -1));
    const name = newest && titleOf(newest);
    if (typeof name !== 'string' || name === template.name) continue;
    draft.put('form_templates', template.id, { ...template, name } as AnyRow, change);
  }
};
