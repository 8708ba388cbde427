/*
 * Combines the request methods of every area into one client class. The factories take the
 * transport and return an object of methods that send through it. Those objects are merged and
 * copied onto the instance, which is itself the transport, so a call such as `api.listBoard()`
 * uses the account given to the constructor.
 */
import { accountEndpoints } from './account';
import { agentScreenEndpoints } from './agent-screen';
import { agentEndpoints } from './agents';
import { boardEndpoints } from './board';
import { conversationEndpoints } from './conversations';
import { deviceEndpoints } from './devices';
import { fileEndpoints } from './files';
import { mailEndpoints } from './mail';
import { mailboxEndpoints } from './mailboxes';
import { mcpServerEndpoints } from './mcp-servers';
import { memoryEndpoints } from './memory';
import { moduleEndpoints } from './modules';
import { organisationEndpoints } from './organisations';
import { peopleEndpoints } from './people';
import { previewEndpoints } from './previews';
import { privacyEndpoints } from './privacy';
import { reminderEndpoints } from './reminders';
import { runEndpoints, setupEndpoints } from './runs';
import { runtimeEndpoints } from './runtimes';
import { sshKeyEndpoints } from './ssh-keys';
import { threadEndpoints } from './threads';
import { Transport } from './transport';
import { voiceEndpoints } from './voice';

/**
 * Later spreads win: if two factories returned a method of the same name, only the last one would
 * remain, without a type error.
 */
const endpoints = (api: Transport) => ({
  ...accountEndpoints(api),
  ...organisationEndpoints(api),
  ...privacyEndpoints(api),
  ...peopleEndpoints(api),
  ...agentEndpoints(api),
  ...reminderEndpoints(api),
  ...mailboxEndpoints(api),
  ...sshKeyEndpoints(api),
  ...agentScreenEndpoints(api),
  ...runEndpoints(api),
  ...setupEndpoints(api),
  ...deviceEndpoints(api),
  ...runtimeEndpoints(api),
  ...conversationEndpoints(api),
  ...fileEndpoints(api),
  ...previewEndpoints(api),
  ...mailEndpoints(api),
  ...moduleEndpoints(api),
  ...mcpServerEndpoints(api),
  ...voiceEndpoints(api),
  ...memoryEndpoints(api),
  ...boardEndpoints(api),
  ...threadEndpoints(api),
});

/** The page's client for all requests to the service. It belongs to one signed-in account. */
export type ApiClient = Transport & ReturnType<typeof endpoints>;

/**
 * The class body doesn't declare the copied methods, so the cast adds them to the type that `new`
 * returns.
 */
export const ApiClient = class extends Transport {
  constructor(...account: ConstructorParameters<typeof Transport>) {
    super(...account);
    // Must follow `super`, because `this` doesn't exist before. The copies are own properties and
    // would hide a transport method of the same name.
    Object.assign(this, endpoints(this));
  }
} as new (
  ...account: ConstructorParameters<typeof Transport>
) => ApiClient;
