// Prints all displays, and how much free space the menu bar has on each side of the notch.
import AppKit

let items = menuBarItems()
finish(["displays": NSScreen.screens.compactMap { describe($0, items) }])
