import { buildSettings } from '#buildSettings';

/** Goes before "/api/…". Empty in a build for one site, whose server answers under the page's own address. */
export const apiBase: string = buildSettings.apiBase.replace(/\/$/, '');
