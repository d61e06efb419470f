import { generateStableHexColor, type LabelColors } from '#/utils/labelColorUtils';

/** A service's own colour: it follows from the id, so that all devices show the same one without storing it. */
export const treatmentTypeHexColor = (treatmentTypeId: string) => generateStableHexColor(treatmentTypeId);

/** The colour as lines and dots show it; `getColors` comes from `useGetAccessibleColors`. */
export const getTreatmentTypeAccentColor = (
  treatmentTypeId: string | null | undefined,
  getColors: (hexColor: string | null | undefined) => LabelColors,
) => getColors(treatmentTypeId && treatmentTypeHexColor(treatmentTypeId)).border;
