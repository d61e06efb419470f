export * from './permissions/describePolicy.ts';
export * from './permissions/inviteCodes.ts';
export * from './permissions/inviteMetadata.ts';
export * from './permissions/invitePolicy.ts';
export * from './permissions/memberStatusPolicy.ts';
export * from './permissions/roleChangePolicy.ts';
export * from './permissions/roleTexts.ts';
export * from './permissions/validateDiff.ts';
