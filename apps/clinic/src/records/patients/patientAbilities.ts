/*
 * Pairs the ability to add patients with the Arabic label for it.
 */
import type { Ability } from '@quorvelane/domain/permissions';

export const ADD_PATIENTS: Ability = { on: 'patients', action: 'add' };
export const ADD_PATIENT_LABEL = 'إضافة مريض';
