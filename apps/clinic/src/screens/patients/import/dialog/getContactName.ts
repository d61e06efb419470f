/*
 * Maps the contact's name fields to the column names that getFullName takes.
 */
import { getFullName } from '#/utils/getFullName';
import type { ImportedContact } from '../ImportedContact';

export const getContactName = ({ data: { firstName, lastName } }: ImportedContact) =>
  getFullName({ first_name: firstName, last_name: lastName });
