import { WebSocket } from 'ws';
import type { SocketLine } from '#net/SignalingSocket';

/** What a page has as its WebSocket, for a player without a page, who calls from an address of their own. */
export function openLine(server: string, from: string): SocketLine {
  const socket = new WebSocket(`${server.replace('http', 'ws')}/ws`, {
    headers: { 'x-forwarded-for': from },
  });
  const line = new EventTarget();
  socket.on('open', () => line.dispatchEvent(new Event('open')));
  socket.on('close', () => line.dispatchEvent(new Event('close')));
  socket.on('message', (data) => line.dispatchEvent(new MessageEvent('message', { data: String(data) })));
  socket.on('error', () => {
    // It closes, and its player tries again.
  });
  return Object.assign(line, {
    send: (text: string) => socket.send(text),
    close: () => socket.close(),
  });
}
