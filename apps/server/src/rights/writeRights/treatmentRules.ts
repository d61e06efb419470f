/*
 * Turns writes to treatments, and to the rows that hang on them, into permission keys. First a
 * bucket is found from the treatment's assigned member and the viewer; then the domain package
 * picks the permission for that bucket, and keyOf joins it into one string. Child rows hold only a
 * treatment id, so bucketOf looks the member up through read. The rules for patient documents and
 * files use treatmentEntityRight too, so a change to it reaches beyond treatments.
 */
import {
  classifyTreatmentChild,
  TREATMENT_FINANCIAL_COLUMNS,
  treatmentBucket,
  treatmentFinancialsEditPermission,
  type WriteOperation,
} from '@quorvelane/domain/permissions';
import { keyOf, type Rule, type Rules, type WriteContext } from './rule.ts';

/**
 * No id, a treatment that isn't found and one without a member all end up as null for
 * treatmentBucket.
 */
const bucketOf = (treatmentId: string | null, { read, viewer }: WriteContext) =>
  treatmentBucket(
    (treatmentId && read('treatments', treatmentId)?.assigned_organization_member_id) || null,
    viewer.memberId,
  );

/** The permission for a record that belongs to a treatment, such as a document. */
export const treatmentEntityRight = (treatmentId: string | null, op: WriteOperation, context: WriteContext): string =>
  keyOf(classifyTreatmentChild({ op, bucket: bucketOf(treatmentId, context), shape: 'entity' }));

/**
 * Each version is judged by its own treatment, so moving a row to another treatment needs the
 * right for the old one and the new one.
 */
const partOfTreatment =
  (shape: 'entity' | 'field'): Rule<'treatment_tooth_associations' | 'treatment_notes'> =>
  (write) =>
    write.versions.map((row) =>
      keyOf(classifyTreatmentChild({ op: write.operation, bucket: bucketOf(row.treatment_id, write), shape })),
    );

/** A treatment's teeth and labels: with a new treatment they need only the right to add one. */
const linkOfTreatment: Rule<'treatment_tooth_associations' | 'treatment_label_associations'> = (write) =>
  partOfTreatment(
    write.versions.every(({ treatment_id: id }) => id && write.isNew?.('treatments', id)) ? 'entity' : 'field',
  )(write);

export const treatmentRules: Rules = {
  treatments: (write) => {
    const { operation, versions, changes, changesOnly } = write;
    // Reassigning a treatment gives two buckets, one for the member before and one for the member
    // after, and the rights for both are needed.
    const buckets = versions.map((row) => treatmentBucket(row.assigned_organization_member_id, write.viewer.memberId));
    const needed = buckets.map((bucket) => keyOf(classifyTreatmentChild({ op: operation, bucket, shape: 'entity' })));
    const financials = buckets.map((bucket) => keyOf(treatmentFinancialsEditPermission(bucket)));
    if (!TREATMENT_FINANCIAL_COLUMNS.some(changes)) return needed;
    // A change of financial columns alone needs only the financial right; mixed with other
    // columns, it needs that and the ordinary right.
    return changesOnly(...TREATMENT_FINANCIAL_COLUMNS) ? financials : [...needed, ...financials];
  },
  treatment_tooth_associations: linkOfTreatment,
  treatment_label_associations: linkOfTreatment,
  treatment_notes: partOfTreatment('entity'),
  // The operation plays no part: adding, changing or removing a discount all count as editing the
  // treatment's financials.
  treatment_discounts: (write) =>
    write.versions.map((row) => keyOf(treatmentFinancialsEditPermission(bucketOf(row.treatment_id, write)))),
  // Devices convert a corrected price until the server has done so. It needs no more than the correction itself.
  treatment_other_currency_amounts: (write) =>
    write.versions.map((row) => keyOf(treatmentFinancialsEditPermission(bucketOf(row.treatment_id, write)))),
  // A new lab work item must pass both shapes, entity and field; updates and deletes only the
  // first. The fallback to an empty list is needed because a Rule may return undefined, which
  // can't be spread.
  lab_work_items: (write) => [
    ...(partOfTreatment('entity')(write) ?? []),
    ...(write.operation === 'insert' ? (partOfTreatment('field')(write) ?? []) : []),
  ],
  lab_work_item_other_currency_amounts: (write) =>
    write.versions.map(({ lab_work_item_id: id }) => {
      // Two steps lead to the owner: from the amount to its lab work item, then from that item to
      // its treatment.
      const treatment = (id && write.read('lab_work_items', id)?.treatment_id) || null;
      // The inner list means that either right will do, the one to update or the one to delete.
      return [treatmentEntityRight(treatment, 'update', write), treatmentEntityRight(treatment, 'delete', write)];
    }),
};
