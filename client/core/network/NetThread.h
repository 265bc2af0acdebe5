#pragma once

#include <asio/io_context.hpp>

// Where sockets do their work: a thread that runs from the first use to the end of the process. Only what opens sockets
// includes this, for it brings the whole socket library along.
asio::io_context& NetThread();
