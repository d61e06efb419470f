import type { ImportedContact } from '../ImportedContact';

export const getContactName = ({ data: { firstName = '', lastName = '' } }: ImportedContact) =>
  `${firstName} ${lastName}`.trim();
