export * from './permissions/classifyWrites.ts';
export * from './permissions/organizationLock.ts';
export * from './permissions/registry.ts';
export * from './permissions/resolvePermissions.ts';
export * from './permissions/roles.ts';
export * from './permissions/syncRuleClaims.ts';
