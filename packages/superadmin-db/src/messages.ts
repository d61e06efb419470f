import type { WriteOperation } from '@quorvelane/domain/permissions/classifyWrites';

/** What a list procedure is asked: everything may be absent. */
export type SuperadminListInput = {
  limit?: number;
  offset?: number;
  where?: { field: string; op: string; value?: unknown }[];
  orderBy?: { field: string; direction: 'asc' | 'desc' }[];
};

export type SuperadminMutation = {
  table: string;
  operation: WriteOperation;
  /** Absent for an insert, whose row has it. */
  key?: string;
  /** The whole row, or the columns that an update changes. */
  data?: object;
};

/** Mutations that are written together or not at all. */
export type SuperadminMutationBatch = { mutations: SuperadminMutation[]; metadata?: unknown };

/** The rows as they are now, by table. */
export type SuperadminUploadAnswer = { results: Record<string, object[]> };

export type Upload = (batch: SuperadminMutationBatch) => Promise<SuperadminUploadAnswer>;
