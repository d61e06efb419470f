import { getFullName } from '#/utils/getFullName';

/** An account's full name; empty if it has none. */
export const userName = ({ firstName, lastName }: { firstName: string | null; lastName: string | null }): string =>
  getFullName({ first_name: firstName?.trim(), last_name: lastName?.trim() });
