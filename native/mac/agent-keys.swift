/// Marks key events from agents, which must never start a recording of the person.
let agentKeys: Int64 = 0x5A_41_56_49
