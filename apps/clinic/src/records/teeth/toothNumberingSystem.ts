/*
 * Builds the query for an organization's stored numbering system, and turns the row that it finds
 * into a system that the app knows.
 */
import { Constants } from '@quorvelane/domain/enums';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import type { ToothNumberingSystem } from './toothIds';

const SYSTEMS = Constants.public.Enums.tooth_numbering_system;

export const createBuildToothNumberingSystemQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('organization_preferences')
      .select('tooth_numbering_system')
      .where('organization_id', '=', organizationId),
);

type Stored = { tooth_numbering_system: string | null } | undefined;

/**
 * No row, null and a text outside the enum all end as `iso_3950`, so callers needn't handle a
 * lacking choice.
 */
export const toothNumberingSystemOf = (stored: Stored): ToothNumberingSystem =>
  SYSTEMS.find((system) => system === stored?.tooth_numbering_system) ?? 'iso_3950';
