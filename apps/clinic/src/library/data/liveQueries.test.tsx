import { ObservableHint } from '@legendapp/state';
import { act, render, screen } from '@testing-library/react';
import { Suspense, useMemo } from 'react';
import { expect, it, vi } from 'vitest';
import type { BuildQuery } from './LiveQuery';
import { SystemProvider, useLiveSuspenseQuery } from './liveQueries';
import type { PowerSyncSystem } from './PowerSyncSystem';
import { system$ } from './system';

vi.mock('./system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

const execute = vi.fn(async () => [{ name: 'رنا' }]);
const createBuildMembersQuery = (clinicId: string) =>
  (() => ({ compile: () => ({ sql: 'members of ?', parameters: [clinicId] }), execute })) as unknown as BuildQuery<{
    name: string;
  }>;

function Members() {
  const { data } = useLiveSuspenseQuery(useMemo(() => createBuildMembersQuery('clinic'), []));
  return <p>{data.map(({ name }) => name)}</p>;
}

it('shows a screen that waited for its rows, though it asks with a new function each time', async () => {
  system$.set(ObservableHint.opaque({ dialect: 'sqlite3', watch: async () => {} } as unknown as PowerSyncSystem));
  await act(async () => {
    render(
      <SystemProvider>
        <Suspense fallback="…">
          <Members />
        </Suspense>
      </SystemProvider>,
    );
  });
  expect(await screen.findByText('رنا')).toBeTruthy();
  expect(execute).toHaveBeenCalledTimes(1);
});
