/** Whether a read failed because somebody signed out meanwhile, also in another tab: that closes the database. */
export const isDatabaseClosed = (error: unknown): boolean => String(error).includes('already been closed');
