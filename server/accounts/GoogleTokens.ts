import { createRemoteJWKSet, errors, jwtVerify } from 'jose';
import { Refusal } from '../http/Refusal';
import type { ServerSettings } from '../settings';
import type { World } from '../World';

export interface GooglePlayer {
  subject: string; // Google's id of the player
  email: string | null; // which Google has checked
  ownsEmail: boolean; // Google itself gives out the address, so nobody else can have it
  name: string;
}

const issuers = ['https://accounts.google.com', 'accounts.google.com'];

/** Reads what Google signed for this game: nothing else in a credential can be trusted. */
export class GoogleTokens {
  private readonly keys: ReturnType<typeof createRemoteJWKSet>;

  constructor(
    private readonly settings: ServerSettings,
    private readonly world: World,
  ) {
    this.keys = createRemoteJWKSet(new URL(settings.googleKeysUrl));
  }

  async read(credential: string): Promise<GooglePlayer> {
    const { googleClientId } = this.settings;
    if (googleClientId === null) throw googleOff();
    try {
      const { payload } = await jwtVerify(credential, this.keys, {
        issuer: issuers,
        audience: googleClientId,
        algorithms: ['RS256'],
        requiredClaims: ['sub', 'exp'],
        currentDate: new Date(this.world.now()),
      });
      const { sub, email, email_verified: isChecked, hd: domain, given_name: name } = payload;
      const address = typeof email === 'string' && isChecked === true ? email.toLowerCase() : null;
      return {
        subject: sub ?? '',
        email: address,
        ownsEmail: address !== null && (typeof domain === 'string' || address.endsWith('@gmail.com')),
        name: typeof name === 'string' ? name : '',
      };
    } catch (error) {
      const isBad = error instanceof errors.JOSEError && !(error instanceof errors.JWKSTimeout);
      if (isBad) throw new Refusal(401, 'bad-credentials', 'Google did not confirm this sign-in. Try again.');
      throw new Refusal(503, 'google-unreachable', 'Google can’t be reached right now. Try again.');
    }
  }
}

export const googleOff = (): Refusal =>
  new Refusal(403, 'google-off', 'Sign in with Google is off right now.');
