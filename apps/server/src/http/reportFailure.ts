import { NEWER_DATA } from '../store/steps/updateTables.ts';

const codeOf = (error: unknown) => (error as { code?: unknown } | undefined)?.code;

/** What to do about a failure that whoever runs the server can cure; undefined for a fault of the program. */
export const remedyOf = (error: unknown): string | undefined => {
  switch (codeOf(error)) {
    case 'SQLITE_FULL':
    case 'ENOSPC':
      return 'The disk is full: nothing can be saved until there is room. No data is lost; the devices try again.';
    case 'SQLITE_CORRUPT':
    case 'SQLITE_NOTADB':
      return 'The database file quorvelane.db is damaged. Stop the server and restore it from a copy, or move the file away to begin with an empty database.';
    case NEWER_DATA:
      return 'A newer version of Quorvelane has changed this data folder. Start that version, or choose another folder with DATA_DIR.';
    case 'SQLITE_READONLY':
    case 'SQLITE_CANTOPEN':
    case 'EACCES':
    case 'EROFS':
    case 'ENOTDIR':
      return 'The data folder cannot be written to. Check who owns it, or choose another one with DATA_DIR.';
    default:
      return undefined;
  }
};

/** Says on the server's console what went wrong; `where` must hold no secret. */
export const reportFailure = (where: string, error: unknown): void => {
  console.error(`${where}:`, remedyOf(error) ?? error);
};
