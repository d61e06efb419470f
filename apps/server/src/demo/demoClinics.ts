/*
 * Derives both demonstration clinics' ids, the same on each start.
 */
import { stableId } from '../store/stableId.ts';

export const DEMO_CLINIC = stableId('demo-clinic', 'jasmine');
export const SECOND_CLINIC = stableId('demo-clinic', 'light');
