import { dropDirectionMarks } from './arabic.ts';

/** The stored form of an address: letter case, blanks around it and unseen marks make no second account. */
export const foldEmail = (email: string): string => dropDirectionMarks(email).trim().toLowerCase();
