import { type Member, openClinic } from './clinic.ts';
import { waitForAppCache } from './waitForAppCache.ts';
import { waitForFirstSync } from './waitForFirstSync.ts';

/*
 * Makes the demonstration clinic in the folder that the command line names, with devices of its members that are signed
 * in and have all data.
 */

/** How many devices of each member are made: many journeys need a second one of the owner. */
const DEVICES: Record<Member, number> = { owner: 2, doctor: 1, assistant: 1, receptionist: 1 };

const clinic = await openClinic(process.argv[2]);
const prepare = async (member: Member) => {
  for (let index = 0; index < DEVICES[member]; index++) {
    const page = await clinic.openDevice({}, `${member}-${index}`);
    await clinic.signInOn(page, member);
    await waitForFirstSync(page);
    await waitForAppCache(page);
  }
};
await Promise.all((Object.keys(DEVICES) as Member[]).map(prepare));
await clinic.stop();
