/// Tag of the key events that agents produce. They must never start a push-to-talk recording.
let agentKeys: Int64 = 0x5A_41_56_49
