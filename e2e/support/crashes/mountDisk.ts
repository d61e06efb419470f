import { execFileSync, spawnSync } from 'node:child_process';
import { mkdirSync } from 'node:fs';
import { setTimeout as pause } from 'node:timers/promises';

const run = (command: string, ...args: string[]) => execFileSync(command, args, { stdio: 'pipe' });

/** Node has no `ioctl`. This one is FS_IOC_SHUTDOWN, told to write nothing more, not even the journal. */
const SHUT_DOWN =
  'open my $disk, "<", $ARGV[0] or die $!; my $how = pack "L", 2; ioctl $disk, 0x8004587d, $how or die $!';

/** Makes a folder a disk of its own (ext4, with its usual settings), whose power can go. That takes root on Linux. */
export const mountDisk = (folder: string) => {
  const file = `${folder}.disk`;
  const mount = () => run('mount', '-o', 'loop', file, folder);
  mkdirSync(folder, { recursive: true });
  run('truncate', '-s', '1G', file);
  run('mkfs.ext4', '-q', file);
  mount();
  return {
    /** Has the system write all that waits for it, as it does by itself after half a minute. */
    write: () => run('sync', '-f', folder),
    /** From now on, nothing is written any more. */
    cutPower: () => run('perl', '-e', SHUT_DOWN, folder),
    /** Opens the disk as the cut left it. */
    comeBack: async () => {
      // The last processes of a killed browser take a moment to end.
      while (spawnSync('umount', [folder]).status !== 0) await pause(20);
      mount();
    },
    /** Lets go of the disk as soon as nobody uses it. */
    remove: () => run('umount', '--lazy', folder),
  };
};

export type Disk = ReturnType<typeof mountDisk>;
