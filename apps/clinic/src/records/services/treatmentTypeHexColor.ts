import { generateStableHexColor, type LabelColors } from '#/utils/labelColorUtils';

/** A service's colour. It is derived from the id, so that all devices show the same one without storing it. */
export const treatmentTypeHexColor = (treatmentTypeId: string) => generateStableHexColor(treatmentTypeId);

/** The colour for lines and dots; `getColors` comes from `useGetAccessibleColors`. */
export const getTreatmentTypeAccentColor = (
  treatmentTypeId: string | null | undefined,
  getColors: (hexColor: string | null | undefined) => LabelColors,
) => getColors(treatmentTypeId && treatmentTypeHexColor(treatmentTypeId)).border;
