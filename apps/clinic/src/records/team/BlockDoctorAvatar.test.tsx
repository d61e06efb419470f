/*
 * Renders the faces of a current and a former doctor inside one provider, and reads the letters
 * shown in their place. Only the doctors in sight differ between the cases.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { BlockAvatarsProvider, BlockDoctorAvatar } from './BlockDoctorAvatar';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await addMember(clinic.db, { id: 'rana', first_name: 'رنا' });
  await addMember(clinic.db, { id: 'samer', first_name: 'سامر', disabled_at: '2026-01-01' });
});
afterEach(() => clinic.close());

// The doctors in sight are counted together with the current ones. With Rana alone in sight she
// appears in both lists but is one doctor, so no face is shown; with Samer in sight there are two,
// so both faces appear.
it.each([
  ['no faces in a clinic with one doctor', ['rana'], []],
  ['faces while appointments of a former doctor are visible', ['rana', 'samer'], ['ر', 'س']],
])('shows %s', async (_case, doctorsInSight, letters) => {
  await clinic.show(
    <BlockAvatarsProvider userIds={['rana', 'samer']} leftUserIds={['samer']} doctorsInSight={doctorsInSight}>
      <BlockDoctorAvatar userId="rana" testID="face" />
      <BlockDoctorAvatar userId="samer" isComing testID="face" />
    </BlockAvatarsProvider>,
  );
  await waitFor(() => expect(screen.queryAllByTestId('face').map((face) => face.textContent)).toEqual(letters));
});
