import type { WriteOperation } from '@quorvelane/domain/permissions/classifyWrites';

/** The input of the list procedures. */
export type SuperadminListInput = {
  limit?: number;
  offset?: number;
  where?: { field: string; op: string; value?: unknown }[];
  orderBy?: { field: string; direction: 'asc' | 'desc' }[];
};

export type SuperadminMutation = {
  table: string;
  operation: WriteOperation;
  /** The row's id. Absent for an insert, which has it in `data`. */
  key?: string;
  /** The whole row, or the columns that an update changes. */
  data?: object;
};

/** Mutations that are written together or not at all. */
export type SuperadminMutationBatch = { mutations: SuperadminMutation[]; metadata?: unknown };

/** The written rows as the server has stored them, by table. */
export type SuperadminUploadAnswer = { results: Record<string, object[]> };

export type Upload = (batch: SuperadminMutationBatch) => Promise<SuperadminUploadAnswer>;
