import { Accounts } from './accounts';
import { type ApprovalRequest, Approvals } from './agents/approvals';
import { Devices } from './agents/devices';
import { Instructions } from './agents/instructions';
import { AgentWorker } from './agents/worker';
import { Board } from './board/board';
import { fillDemo } from './demo/fill';
import { RequestLog } from './http/request-log';
import { Legal } from './legal';
import { Live } from './live';
import { Previews } from './previews/previews';
import { Pseudonyms } from './privacy/pseudonyms';
import { PrivacySettingsStore } from './privacy/settings';
import { Screens } from './screen/screens';
import { SecondFactor } from './second-factor';
import { Secrets } from './secrets/secrets';
import { VoiceCalls } from './speech/calls';
import { Recogniser } from './speech/recogniser';
import { Switches } from './switches';
import { Conversations, type NewMessage } from './world/conversations';
import { McpServers } from './world/mcp-servers';
import { Modules } from './world/modules';
import { ReadState } from './world/unread';
import { World } from './world/world';

export interface ServiceOptions {
  /** 0 selects a free port. */
  port?: number;
  /** Multiplies the time that agents take: 1 is realistic, 0.01 suits tests. */
  pace?: number;
  log?: (line: string) => void;
}

/** The stand-in for the hosted service. Request handlers and tests use its parts. */
export class Service {
  readonly world = new World();
  readonly live = new Live(this.world);
  readonly reads = new ReadState(this.world);
  readonly talk = new Conversations(this.world, this.live, this.reads);
  readonly approvals = new Approvals(this.world, this.talk);
  readonly modules = new Modules(this.world);
  readonly mcp = new McpServers(this.world, this.live, this.modules);
  readonly secrets = new Secrets(this.live);
  readonly privacy = new PrivacySettingsStore();
  readonly pseudonyms = new Pseudonyms(this.world, this.privacy);
  readonly devices = new Devices(this.world, this.live);
  readonly previews = new Previews(this.world, this.live);
  readonly screens = new Screens(this.world);
  /** When an agent's context for a place was last reset or compacted, and how many tokens it kept. */
  readonly memory = new Map<string, { at: string; kept: number }>();
  readonly accounts = new Accounts(this.world, (token) => this.live.end(token));
  readonly instructions = new Instructions(this.world);
  readonly legal = new Legal();
  readonly secondFactor = new SecondFactor(this.world, this.accounts);
  readonly speech = new Recogniser((token) => this.accounts.userOf(token) !== null);
  readonly calls = new VoiceCalls(this.live);
  readonly switches = new Switches((code) => {
    this.live.cut(code);
    this.speech.cut();
  });
  readonly agents: AgentWorker;
  readonly board: Board;
  readonly log: RequestLog;

  readonly pace: number;

  constructor(options: ServiceOptions) {
    this.pace = options.pace ?? 1;
    this.agents = new AgentWorker(this.world, this.live, this.talk, this.approvals, this.pace);
    this.log = new RequestLog(options.log ?? (() => {}));
    fillDemo(this.world, this.reads);
    this.board = new Board(this.world, this.live);
    this.talk.isPseudonymised = this.pseudonyms.touches;
  }

  /** Sends a live event to everyone, or only to one person or context. */
  push = (type: string, data: unknown, to?: { user?: string; org?: string | null }) =>
    this.live.toAll(type, data, to);

  /** Posts a message in the name of any person or agent. */
  say = (message: NewMessage) => this.talk.say(message);

  ask = (request: ApprovalRequest) => this.approvals.ask(request);

  close() {
    this.agents.close();
    this.approvals.close();
  }
}
