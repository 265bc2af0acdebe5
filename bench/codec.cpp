/*
 * Measures the message codec with bodies from a tiny request to a long list of objects. BENCH_BODY
 * hands a maker to Write, Read and Copy, which build the body, do the work once where needed and
 * only then start to count allocations and time. Write calls the type's own marshal, while Read
 * and Copy get their bytes through the registry item that ItemOf finds. Copy gives the floor: what
 * moving that many bytes costs without any coding.
 */
#include "bench/Allocations.h"

#include "protocol/codec/Registry.h"
#include "protocol/messages/client/move.h"
#include "protocol/messages/client/view.h"
#include "protocol/messages/lobby/login.h"

// Four bodies as the servers send them, written and read, beside a plain copy of the same bytes.

using namespace qvio;

namespace {

Body SmallRequest()
{
    return Share(qv::LobbyGetRoleIdReq::Data{});
}

Body LoginReply()
{
    qv::LobbyLoginRep::Data login;
    login._sessionId = "7f3a0c5d9b1e4e6f8a2b";
    login._roleName = "Commander Ann";
    login._lobbyServer = "127.0.0.1:9001";
    for (int32_t step = 0; step < 40; ++step)
        login.finishGuideIDs.insert(step);
    return Share(login);
}

// Twenty points on a line, from (0, 0) to (1216, 608).
Body Movement()
{
    qv::MoveBroadcast::Data move{.id = {.owner = 7, .instance = 12}};
    for (int i = 0; i < 20; ++i)
        move.toList.push_back({64.0f * i, 32.0f * i});
    return Share(move);
}

// Two hundred objects of twenty owners: number 45 belongs to 1005 and is named "Commander 5". Most
// of the work lies in many small texts and lists instead of one long block.
Body ViewReply()
{
    qv::ChangeViewRes::Data view;
    for (int32_t i = 0; i < 200; ++i) {
        qv::EnterAttr object;
        object.id = {.owner = 1000 + i % 20, .instance = i};
        object._pName = "Commander " + std::to_string(i % 20);
        object._gangName = "Northern Alliance";
        object.objAttr.curHp = object.objAttr.maxHp = 100;
        object.objAttr.buffs = {1, 2};
        view.enterList.push_back(Share(object));
    }
    return Share(view);
}

using Make = Body (*)();

// Types are compared by address, so the body must carry the very type object that is registered. A
// type that is not registered ends the program.
const ProtocolItem& ItemOf(const Body& body)
{
    for (const ProtocolItem& item : ProtocolConfig::LoadPrococols())
        if (item._p == &body.GetType()) return item;
    std::abort();
}

void Write(benchmark::State& state, Make make)
{
    const Body body = make();
    OctetsStream os;
    // The first write lets the stream grow to the size of the body before allocations are counted.
    body.GetType().marshal(body.Get(), os);
    CountAllocations count(state);
    for (auto _ : state) {
        // Without this each pass would append to the last, and the size read after the loop would
        // no longer be that of one body.
        os.Clear();
        body.GetType().marshal(body.Get(), os);
        benchmark::DoNotOptimize(os.Written().data());
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * os.Written().size()));
}

void Read(benchmark::State& state, Make make)
{
    const Body body = make();
    const ProtocolItem& item = ItemOf(body);
    const Octets bytes = item.Marshal(body);
    // One read ahead of the count keeps work done only the first time out of the numbers.
    item.Unmarshal(bytes.View());
    CountAllocations count(state);
    // The new body dies at the end of the statement, so the time covers freeing it as well as
    // making it.
    for (auto _ : state)
        benchmark::DoNotOptimize(item.Unmarshal(bytes.View()).Get());
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * bytes.Size()));
}

void Copy(benchmark::State& state, Make make)
{
    const Body body = make();
    const Octets bytes = ItemOf(body).Marshal(body);
    // Already as long as the source, so the loop replaces bytes with as many others.
    Octets copy(bytes);
    CountAllocations count(state);
    for (auto _ : state) {
        copy.Replace(bytes.View());
        benchmark::DoNotOptimize(copy.Data());
    }
    state.SetBytesProcessed(static_cast<int64_t>(state.iterations() * bytes.Size()));
}

}

// The name serves twice, as the label in the report and as the function to call, which gives
// "Write/SmallRequest" and so on. The last line leaves its semicolon to the place of use.
#define BENCH_BODY(make)                                                                                               \
    BENCHMARK_CAPTURE(Write, make, make);                                                                              \
    BENCHMARK_CAPTURE(Read, make, make);                                                                               \
    BENCHMARK_CAPTURE(Copy, make, make)

BENCH_BODY(SmallRequest);
BENCH_BODY(LoginReply);
BENCH_BODY(Movement);
BENCH_BODY(ViewReply);
