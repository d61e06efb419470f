import { getFullName } from '#/utils/getFullName';

/** Empty where the account has no name. */
export const userName = ({ firstName, lastName }: { firstName: string | null; lastName: string | null }): string =>
  getFullName({ first_name: firstName?.trim(), last_name: lastName?.trim() });
