// Runs in each page of the shell's windows, in the sandbox: it can load nothing but these two.
import { contextBridge, ipcRenderer } from 'electron';
import type { PageStart } from '../../bridge/messages';
import { publishBridge } from '../../bridge/pageBridge';
import { EVENT, PAGE_START, REQUEST } from './channels';

const start: PageStart | null = ipcRenderer.sendSync(PAGE_START);
if (start?.origin === location.origin) {
  publishBridge(
    {
      request: (name, payload) => ipcRenderer.invoke(REQUEST, name, payload),
      listen: hear => ipcRenderer.on(EVENT, (_, name, payload) => hear(name, payload)),
      publish: (name, value) => contextBridge.exposeInMainWorld(name, value),
    },
    start,
  );
}
