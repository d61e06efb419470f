import { type ToothId, toothNumberBySystem } from './toothIds';

/** A tooth's character within its quadrant: "6", or "D" in the primary dentition. */
export const getPalmerText = (tooth: ToothId) => toothNumberBySystem.palmer[tooth].slice(1);
