/**
 * Joins two optional names; trimming drops the space beside a missing one.
 */
type Named = { first_name?: string | null; last_name?: string | null };

export const getFullName = ({ first_name, last_name }: Named) => `${first_name ?? ''} ${last_name ?? ''}`.trim();
