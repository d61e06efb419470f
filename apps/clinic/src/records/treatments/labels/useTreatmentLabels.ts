import { useLabelList } from '../../patients/labels/useLabelList';

export const useTreatmentLabels = (organizationId: string) => useLabelList('treatment', organizationId);
