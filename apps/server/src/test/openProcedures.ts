/** What everybody may call, also without a session. */
export const openProcedures = [
  'publicAlerts.list',
  // The device that wants to be signed in proves itself by the claim that it made.
  'deviceLink.createRequest',
  'deviceLink.rotateRequestCode',
  'deviceLink.scanInvite',
  'deviceLink.poll',
  'deviceLink.armOtpCapture',
  'deviceLink.complete',
  'deviceLink.cancelRequest',
];
