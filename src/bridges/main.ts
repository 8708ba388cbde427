import { contextBridge } from 'electron';

contextBridge.exposeInMainWorld('bolmBridge', {});
