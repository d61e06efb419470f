import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';

const machine = { x64: 'x64', arm64: 'aarch64', ia32: 'x86', arm: 'armv7', riscv64: 'riscv64gc' }[
  process.arch as string
];

/** The path of PowerSync's core, a native library that its package brings for each system. */
export const coreLibrary = (): string => {
  const name = {
    linux: `libpowersync_${machine}.linux.so`,
    darwin: `libpowersync_${machine}.macos.dylib`,
    win32: `powersync_${machine}.dll`,
  }[process.platform as string];
  const engine = createRequire(import.meta.url).resolve('@powersync/node/package.json');
  return join(dirname(engine), 'lib', name ?? '');
};
