import { STATUS_COLUMNS, UPLOAD_COLUMNS } from '@quorvelane/domain/uploadColumns';
import { ACTIONS, always, type Rule, type Rules } from './rule.ts';
import { treatmentEntityRight } from './treatmentRules.ts';

/** Parts of a patient's record: with a new patient they need only the right to add one. */
const partOfPatient: Rule<'patient_phone_numbers' | 'patient_profile_label_associations'> = ({ versions, isNew }) =>
  versions.map(({ patient_profile_id: id }) =>
    id && isNew?.('patient_profiles', id) ? 'patients.add' : 'patients.edit',
  );

export const formTemplateResource = (type: string | null | undefined) =>
  type === 'treatment' ? 'treatment_forms' : 'patient_intake_forms';

/** The columns that tie a document to its patient, its treatment and its file. */
const TIES = ['patient_profile_id', 'treatment_id', 'file_id'] as const;

export const patientRules: Rules = {
  patient_profiles: ({ operation, changes, changesOnly }) => {
    if (operation === 'insert') return ['patients.add'];
    if (operation === 'delete') return undefined;
    return [
      ...(changes('archived_at') ? ['patients.archive'] : []),
      ...(changesOnly('archived_at') ? [] : ['patients.edit']),
    ];
  },
  patient_phone_numbers: partOfPatient,
  patient_profile_label_associations: partOfPatient,
  patient_profile_labels: ({ operation, after }) =>
    operation === 'insert' && after?.created_by_system_for_purpose === 'contact_import'
      ? [['patient_labels.add', 'patients.add']]
      : [`patient_labels.${ACTIONS[operation]}`],

  patient_documents: (write) => {
    const { operation, before, versions, changes, changesOnly } = write;
    // The device that sends the file needs no more for it than the right to add the document.
    const op = operation === 'update' && changesOnly(...UPLOAD_COLUMNS) ? 'insert' : operation;
    // Cutting a document's tie needs the right to delete it: afterwards, anybody could.
    const opOn = (row: typeof before) =>
      operation === 'update' && row === before && TIES.some(changes) ? 'delete' : op;
    const ofTreatments = versions.filter((row) => row.treatment_id);
    return ['patients.edit', ...ofTreatments.map((row) => treatmentEntityRight(row.treatment_id, opOn(row), write))];
  },
  files: (write) => {
    const { operation, before, versions, viewer, changes, changesOnly, find } = write;
    if (!versions.every((row) => row.organization_id)) {
      return versions.every((row) => !row.organization_id && row.owner_user_id === viewer.userId) ? [] : undefined;
    }
    if (!before || changesOnly(...STATUS_COLUMNS)) return ['patients.edit'];
    // A document is lost without its file: who deletes the file needs the right to delete the document.
    const op = changes('deleted_at') ? 'delete' : operation;
    const treatments = find('patient_documents', { file_id: before.id }).flatMap((row) => row.treatment_id ?? []);
    return ['patients.edit', ...treatments.map((id) => treatmentEntityRight(id, op, write))];
  },
  filled_forms: always('patients.edit'),
  form_templates: ({ operation, before, after, versions, changesOnly }) => {
    const archives = operation === 'update' && !before?.archived_at && after?.archived_at;
    const actions = archives ? ['delete'] : [ACTIONS[operation]];
    if (archives && !changesOnly('archived_at')) actions.push('edit');
    return versions.flatMap((row) => actions.map((action) => `${formTemplateResource(row.type)}.${action}`));
  },
  form_template_versions: ({ operation, after, read, isNew }) => {
    const id = after?.form_template_id;
    if (operation !== 'insert' || !id) return undefined;
    return [
      `${formTemplateResource(read('form_templates', id)?.type)}.${isNew?.('form_templates', id) ? 'add' : 'edit'}`,
    ];
  },
};
