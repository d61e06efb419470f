export * from './permissions/platform/PlatformPermissionChecker.ts';
export * from './permissions/platform/platformCalls.ts';
export * from './permissions/platform/platformRegistry.ts';
export * from './permissions/platform/platformStepUp.ts';
export * from './permissions/platform/resolvePlatformPermissions.ts';
export { allOf, anyOf } from './permissions/predicates.ts';
