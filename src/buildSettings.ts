/** What a deployment fixes when it builds the game. The README lists the environment variables behind it. */

export interface BuildSettings {
  apiBase: string; // before "/api/…"; empty for the site's own server
  signalUrl: string; // the signalling socket; empty for "/ws" on the server of the API
  siteUrl: string; // the public address, for links that leave the page; empty for the page's own
  analyticsHost: string;
  analyticsKey: string; // empty: no product analytics
  analyticsDashboard: string; // its own page for the operators; empty: no link
  analyticsName: string; // how the consent texts call the analytics provider
  stunUrl: string; // used when the server names no ICE servers; empty for none
  appVersion: string; // release, "+", commit
  platform: 'web' | 'native';
}

/** Put in by the build; absent when the sources run directly. */
declare const KESTROVA_BUILD: BuildSettings | undefined;

/** Enough for a game on one machine or one site; a deployment sets what differs. */
export const defaultBuildSettings: Readonly<BuildSettings> = {
  apiBase: '',
  signalUrl: '',
  siteUrl: '',
  analyticsHost: 'https://eu.i.posthog.com',
  analyticsKey: '',
  analyticsDashboard: '',
  analyticsName: 'our analytics service',
  stunUrl: 'stun:stun.cloudflare.com:3478',
  appVersion: '0.0.0+source',
  platform: 'web',
};

export const buildSettings: Readonly<BuildSettings> =
  typeof KESTROVA_BUILD === 'undefined' ? defaultBuildSettings : KESTROVA_BUILD;

/** Goes before "/api/…". Empty in a build for one site, whose server answers under the page's own address. */
export const apiBase: string = buildSettings.apiBase.replace(/\/$/, '');
