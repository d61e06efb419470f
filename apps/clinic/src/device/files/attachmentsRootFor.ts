const scoped = (base: string, userId: string, named: string) => {
  if (!userId) throw new Error(`[attachments] a user id is required to scope ${named}`);
  return `${base}-${userId}`;
};

/** Several people may share a device: each has a folder that no other one's engine opens. */
export const attachmentsRootFor = (userId: string): string => scoped('attachments', userId, 'the attachment cache');

export const userScopedStoreName = (base: string, userId: string): string => scoped(base, userId, `"${base}"`);

export const TRANSFER_STORE = 'attachments-transfers';
export const PART_STORE = 'attachments-part-ledger';
