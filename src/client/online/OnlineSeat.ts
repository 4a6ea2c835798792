/**
 * The player's seat at the server: asked for once, and taken again after every lost connection.
 *
 * Until two players are paired it tells the lobby how it goes. What concerns the match it passes on.
 */

import { guestSeatToken } from '#device/guestSeat';
import { SignalingSocket, type SocketIdentity } from '#net/SignalingSocket';
import { timeZoneRegion } from '#net/timeZoneRegion';
import type { LobbyState, OnlineRequest } from '#ui/online/lobbyState';
import type { ClientMessage, IceServer, ServerMessage } from '#wire/signalling';
import { type HandOff, matchKindOf, type OnlineIntent } from './onlineIntent';
import { PlayerCall } from './PlayerCall';
import { roomClosedText } from './roomClosedText';

interface SeatHooks {
  lobby(state: LobbyState): void;
  heard(message: ServerMessage): void;
  back(): void; // the server is in reach again
  ring(): void; // for a player who looks elsewhere
}

const closeAfterMs = 300; // the last message gets through
const settledMs = 120_000; // the opponent may be away, or the server out of reach, and has yet to hear the result
const guestsRefused = "Guest play isn't available right now. Sign in to play online.";

export class OnlineSeat {
  roomCode = '';
  isConnected = false;
  isPaired = false;
  ice: readonly IceServer[] = [];
  private socket: SignalingSocket | null = null;
  private isWelcome = false;
  private hasAsked = false; // the server knows what the player wants
  private isHandedOff = false;
  private wasPaired = false; // in the room that waits now
  private readonly call: PlayerCall;

  constructor(
    private readonly intent: OnlineIntent,
    private readonly identity: SocketIdentity,
    private readonly hooks: SeatHooks,
  ) {
    const kind = matchKindOf(intent);
    const isRoom = kind === 'friend' || kind === 'casual';
    this.call = new PlayerCall(isRoom ? 'Your friend is here!' : 'Opponent found!', () => hooks.ring());
  }

  /** Opens the room again after a reload. */
  get token(): string {
    return this.socket?.token ?? '';
  }

  open(): void {
    const { intent } = this;
    if (intent.kind === 'again') {
      const { signaling, ice } = intent.handoff;
      this.ice = ice;
      this.isWelcome = true;
      this.isConnected = true;
      this.hasAsked = true;
      this.listen(signaling);
      this.hear(intent.paired);
      return;
    }
    if (!hasPeerConnections()) {
      this.giveUp({ code: 'no-peers', message: 'This browser blocks direct connections between players.' });
      return;
    }
    const socket = new SignalingSocket(this.identity);
    socket.tellSeen(!document.hidden);
    if (intent.kind === 'resume') socket.token = intent.saved.token;
    this.listen(socket);
    this.tellConnecting();
  }

  get isHeard(): boolean {
    return this.socket?.isHeard === true;
  }

  send(message: ClientMessage): void {
    this.socket?.send(message);
  }

  setHidden(isHidden: boolean): void {
    this.socket?.tellSeen(!isHidden);
    if (!isHidden) this.call.answered();
  }

  private listen(socket: SignalingSocket): void {
    this.socket = socket;
    socket.onMessage = (message) => this.hear(message);
    socket.onStatus = (isConnected) => {
      this.isConnected = isConnected;
      this.call.end(); // the server calls again
      if (isConnected) {
        this.hooks.back();
      } else if (!this.isPaired) {
        if (socket.token === null) this.hasAsked = false; // the search died with its connection
        this.tellConnecting();
      }
    };
  }

  private tellConnecting(): void {
    this.hooks.lobby({ s: 'connecting', resumed: this.intent.kind === 'resume' && this.roomCode === '' });
  }

  private hear(message: ServerMessage): void {
    const { hooks, isPaired } = this;
    switch (message.t) {
      case 'welcome':
        this.ice = message.iceServers;
        this.isWelcome = true;
        hooks.heard(message);
        this.ask();
        break;
      case 'queued':
        hooks.lobby({ s: 'searching', status: null });
        break;
      case 'queue':
        if (!isPaired) hooks.lobby({ s: 'searching', status: { ...message, at: performance.now() } });
        break;
      case 'room':
        this.keep(message);
        this.wasPaired ||= isPaired || this.intent.kind === 'resume' || message.known === true;
        this.isPaired = false; // the match is off, and the room waits for the next
        hooks.heard(message);
        if (message.side === 1) hooks.lobby({ s: 'joined' });
        else hooks.lobby({ s: 'waiting', code: message.code, isAgain: this.wasPaired });
        break;
      case 'paired':
        if (!document.hasFocus()) hooks.ring(); // the chat may stand beside the game
        this.keep(message);
        hooks.heard(message);
        break;
      case 'call':
        if (message.on) this.call.begin();
        else this.call.end();
        break;
      case 'room-closed':
        if (isPaired) hooks.heard(message);
        else this.giveUp({ message: roomClosedText(message.reason, false) });
        break;
      default:
        hooks.heard(message);
    }
  }

  private keep({ code, token }: { code: string; token: string }): void {
    this.roomCode = code;
    if (this.socket) this.socket.token = token;
  }

  private ask(): void {
    const { intent } = this;
    if (this.hasAsked) return;
    this.hasAsked = true;
    switch (intent.kind) {
      case 'quick':
      case 'guest':
        this.send({ t: 'quick', region: timeZoneRegion() });
        break;
      case 'create':
        this.send({ t: 'create', ...(intent.arcade && { arcade: intent.arcade }) });
        break;
      case 'join':
        this.join(intent.code);
        break;
      case 'rematch':
        this.send({ t: 'rematch-join', ticket: intent.ticket });
        break;
    }
  }

  private join(code: string): void {
    const token = 'guest' in this.identity ? guestSeatToken(code) : null;
    this.send({ t: 'join', code, ...(token && { token }) });
  }

  /** The server said no, and no match comes of it. */
  refused(code: string, message: string): void {
    const isNoGuest = matchKindOf(this.intent) === 'guest' && !this.isWelcome && code === 'bad-message';
    this.giveUp({
      code,
      message: isNoGuest ? guestsRefused : message,
      ...(code === 'room-full' && { again: this.joinAgain() }), // who sits there may leave
    });
  }

  private joinAgain(): OnlineRequest {
    const { identity, intent, roomCode } = this;
    const code = intent.kind === 'join' ? intent.code : roomCode;
    return { kind: 'join', code, guest: 'guest' in identity };
  }

  giveUp(error: Readonly<Omit<Extract<LobbyState, { s: 'error' }>, 's'>>): void {
    this.hangUp();
    this.hooks.lobby({ s: 'error', ...error });
  }

  /** The next match in this room goes on with the same socket. */
  handOff(): Pick<HandOff, 'signaling' | 'ice'> | null {
    const { socket: signaling, ice } = this;
    this.call.end();
    if (!signaling) return null;
    this.isHandedOff = true;
    return { signaling, ice };
  }

  /**
   * First it hears what the match was worth, if that is `due`: after a result, or once it is settled who has left.
   * `missed` is told if no word of it came until then.
   */
  hangUp(due: 'nothing' | 'result' | 'leaving' = 'nothing', missed?: () => void): void {
    const { socket } = this;
    this.call.end();
    if (!socket || this.isHandedOff) return;
    const isDue = due !== 'nothing';
    const patience = setTimeout(
      () => {
        socket.close();
        if (isDue) missed?.();
      },
      isDue ? settledMs : closeAfterMs,
    );
    socket.onStatus = (isConnected) => {
      if (due === 'leaving' && !isConnected) socket.close(); // the next connection would take the seat again
    };
    socket.onMessage = (message) => {
      if (message.t === 'resumed' && due === 'result') this.hooks.heard(message); // the server lacks the result
      if (message.t !== 'recorded') return;
      clearTimeout(patience);
      this.hooks.heard(message); // the account has it, whatever is on the screen
      socket.close();
    };
  }
}

/** Some browsers know none, others refuse to make one. An opponent would wait for nothing. */
function hasPeerConnections(): boolean {
  try {
    new RTCPeerConnection().close();
    return true;
  } catch {
    return false;
  }
}
