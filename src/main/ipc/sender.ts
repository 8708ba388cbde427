import type { IpcMainEvent, IpcMainInvokeEvent } from 'electron';
import { isCallPage } from '../voice/call-page';
import { voiceCallWindow } from '../voice/call-window';
import { getBolmWindow } from '../window/current';
import { isOwnPage, mainPageUrl } from '../window/page-address';

/** Which of the application's own pages sent this; null for frames within them and for every other page. */
export function senderOf(event: IpcMainEvent | IpcMainInvokeEvent): 'main' | 'call' | null {
  const frame = event.senderFrame;
  if (!frame || frame.parent) return null;
  if (event.sender === getBolmWindow()?.webContents) return isOwnPage(frame.url) ? 'main' : null;
  if (event.sender === voiceCallWindow()?.webContents)
    return isCallPage(frame.url, mainPageUrl()) ? 'call' : null;
  return null;
}
