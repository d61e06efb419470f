/*
 * Limits these rows to the user they name: ownRow answers with an empty list, which asks for no
 * permission, or with undefined, which no permission can satisfy.
 */
import type { TableName } from '@quorvelane/domain/tables';
import type { Rule, Rules } from './rule.ts';

/**
 * Both versions of an update must name the viewer, so a row can't be handed to another user or
 * taken from one.
 */
const ownRow: Rule<TableName> = ({ operation, versions, viewer }) =>
  operation !== 'delete' && versions.every((row) => 'user_id' in row && row.user_id === viewer.userId) ? [] : undefined;

/** Rows of a person, not of a clinic. */
export const personalRules: Rules = {
  user_profiles: ownRow,
  user_preferences: ownRow,
  member_availability_sharing: ownRow,
  tip_views: ownRow,
  // Inserts and deletes are refused even for one's own calendar; an update still has to pass
  // ownRow.
  user_external_calendars: (write) => (write.operation === 'update' ? ownRow(write) : undefined),
};
