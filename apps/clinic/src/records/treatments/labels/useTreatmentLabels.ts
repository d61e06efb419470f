/*
 * Binds the shared label list to the labels of treatments.
 */
import { useLabelList } from '#/records/patients/labels/useLabelList';

export const useTreatmentLabels = (organizationId: string) => useLabelList('treatment', organizationId);
