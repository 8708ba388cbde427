/// Keys that agents press carry it: an agent must not start to record the person.
let agentKeys: Int64 = 0x5A_41_56_49
