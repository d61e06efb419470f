import { type Member, openClinic } from './clinic.ts';
import { hasEverything } from './hasEverything.ts';
import { isKept } from './isKept.ts';

const MEMBERS: Member[] = ['owner', 'doctor', 'assistant', 'receptionist'];

/** Makes the clinic in a folder, with a device for each member that is signed in and has everything. */
const clinic = await openClinic(process.argv[2]);
const prepare = async (member: Member) => {
  const page = await clinic.openDevice({}, member);
  await clinic.signInOn(page, member);
  await hasEverything(page);
  await isKept(page);
};
await Promise.all(MEMBERS.map(prepare));
await clinic.stop();
