/*
 * Copies the data folder named by DATA_DIR to the one folder given on the command line. main
 * checks the arguments and leaves the work to copyServer; explain turns what that throws into a
 * sentence for whoever runs it. Wrong usage and a failed copy both end with exit code 1, so a
 * scheduled job can notice them.
 */
import { resolve } from 'node:path';
import { copyServer, NoCopy } from './copyServer.ts';

const usage = `Copies the server's data to a folder, while people work. A copy that is there already is brought up to date.

  npm run backup -- FOLDER

DATA_DIR names the data, if that isn't "data". To go back to the copy, stop the server, put the folder in the place of
DATA_DIR, and start again.`;

const explain = (error: unknown, folder: string): string => {
  // An error without a code matches none of the lists and is told by its own message.
  const { code = '', message } = error as NodeJS.ErrnoException;
  if (error instanceof NoCopy) return message;
  if (['ENOSPC', 'EDQUOT', 'SQLITE_FULL'].includes(code)) return `There is no room in ${folder}.`;
  if (code === 'ENOTDIR') return `${folder} is no folder.`;
  // These codes don't tell which side was refused, so the answer names both and adds the original
  // message.
  if (['EACCES', 'EPERM', 'EROFS', 'SQLITE_CANTOPEN', 'SQLITE_READONLY'].includes(code)) {
    return `This user may not read the data, or not write to ${folder}. Run it as the user of the server. (${message})`;
  }
  return message;
};

const main = async () => {
  const [wanted, ...others] = process.argv.slice(2);
  const dataDir = process.env.DATA_DIR;
  if (!wanted || wanted.startsWith('-') || others.length > 0 || !dataDir) {
    console.error(usage);
    process.exitCode = 1;
    return;
  }
  // npm runs this elsewhere than where it was called.
  const folder = resolve(process.env.INIT_CWD ?? '', wanted);
  try {
    const { files, newFiles } = await copyServer(dataDir, folder);
    console.log(`The data of ${dataDir} is in ${folder}: the database, and ${files} files, ${newFiles} of them new.`);
    if (process.env.OBJECT_STORAGE) {
      console.log('Photos and papers are in the bucket of OBJECT_STORAGE, and not copied: keep a copy of that, too.');
    }
  } catch (error) {
    console.error(`NO COPY WAS MADE. ${explain(error, folder)}\nThe last copy, if there is one, is as it was.`);
    process.exitCode = 1;
  }
};

await main();
