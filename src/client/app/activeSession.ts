import type { OnlineMatch } from '#client/online/OnlineMatch';
import type { PauseMenus } from '#client/online/PauseMenus';
import type { HowToPlaySession } from '#client/sessions/HowToPlaySession';
import type { SingleMatch } from '#client/sessions/SingleMatch';
import type { SpinLabSession } from '#client/sessions/SpinLabSession';
import type { PauseMenu } from '#ui/menus/pause';

/** How the pause menu leads out of a session that runs on this device. Who starts the session knows. */
export type WaysOut = Pick<PauseMenu, 'restart' | 'quit' | 'quitLabel'>;

/** What a match may want to hear of the page around it. */
export interface MatchHooks {
  readonly covered?: () => void; // a pause menu opens over the match
  readonly left?: () => void; // the match is gone from the page
}

/** A session on this device. Each kind offers more than every session does. */
type LocalPlay = { readonly ways: WaysOut } & (
  | ({ readonly kind: 'single'; readonly s: SingleMatch } & MatchHooks)
  | { readonly kind: 'lab'; readonly s: SpinLabSession }
  | { readonly kind: 'tutorial'; readonly s: HowToPlaySession }
);

interface OnlinePlay {
  readonly kind: 'online';
  readonly s: OnlineMatch;
  readonly pauses: PauseMenus;
}

/** What is played now. */
export type ActiveSession = LocalPlay | OnlinePlay;
