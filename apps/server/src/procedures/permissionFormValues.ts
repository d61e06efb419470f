import { z } from 'zod';

/** Permissions as their editor sends them: `{ patients: { view: true } }`. */
export const permissionFormValues = z.record(z.string(), z.record(z.string(), z.boolean().optional()).optional());
