import { startServer } from '../../../apps/server/src/startServer.ts';
import { skipDiskWaits } from '../../../apps/server/src/test/skipDiskWaits.ts';

/* A server of its own process, with the options that the command line states as JSON. It ends with whoever started it. */

process.on('disconnect', () => process.exit());
const server = await startServer(JSON.parse(process.argv[2] ?? ''));
// Killing the process loses nothing that it has handed to the system.
skipDiskWaits(server);
process.send?.('open');
