import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';

/** Why a change can never be accepted: `reason` is an Arabic sentence for the person who made it. */
export class Refusal extends Error {
  readonly code: RefusalCode;
  readonly reason: string;
  readonly change: UploadChange;

  constructor(code: RefusalCode, reason: string, change: UploadChange) {
    super(`${code}: ${change.operation} ${change.table_name} ${change.id}`);
    this.name = 'Refusal';
    this.code = code;
    this.reason = reason;
    this.change = change;
  }
}

export const notGranted = (change: UploadChange) =>
  new Refusal(RefusalCode.Forbidden, 'يحتاج هذا إلى صلاحية غير ممنوحة لك.', change);
